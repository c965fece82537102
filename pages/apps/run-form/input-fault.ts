/*
 * Checks the values of a form and maps each input at fault to a message about it. `inputFaults`
 * starts `faultOf` for all inputs together and drops those that give undefined. For a single input
 * the first fault found is the one told: unreadable JSON comes first, then missing or unchosen
 * values, and the check against the schema is last.
 */
import { isCloudFilePath } from "#/pages/client/workspace-paths";
import type { InputHandleDef } from "#/pages/flow/model/handle-definition";
import type { SchemaChecks } from "#/pages/flow/model/schema-check/schema-checks";
import type { PageTranslate } from "#/texts/page-texts";
import { inputFieldKindOf } from "./input-field-kind";
import { type InputValues, isOffered, isUnchosen, valueOf } from "./input-values";
import { UnreadableJson } from "./unreadable-json";
import { validateHandleValue } from "./validate-handle-value";

interface Surroundings {
  readonly t: PageTranslate;
  readonly language: string;
  readonly checks: Pick<SchemaChecks, "check">;
}

/** What keeps values from a run, by the names of their inputs. */
export type InputFaults = ReadonlyMap<string, string>;

export async function inputFaults(
  defs: readonly InputHandleDef[],
  values: InputValues,
  surroundings: Surroundings,
): Promise<InputFaults> {
  // `Promise.all` keeps the order of the definitions, so the map lists the faults in that order
  // too. If one check rejects, the whole call does.
  const faults = await Promise.all(
    defs.map(
      async (def) => [def.handle, await faultOf(def, valueOf(values, def.handle), surroundings)] as const,
    ),
  );
  return new Map(faults.filter((entry): entry is [string, string] => entry[1] !== undefined));
}

async function faultOf(
  def: InputHandleDef,
  value: unknown,
  { t, language, checks }: Surroundings,
): Promise<string | undefined> {
  if (value instanceof UnreadableJson) return faultOfJson(value, t);
  const kind = inputFieldKindOf(def.json_schema);
  const isEmpty =
    value == null || value === "" || (kind === "dir" && Array.isArray(value) && value.length === 0);
  // Zero and false are not empty. An empty text passes here if the input is nullable or a select
  // offers "" as a choice.
  const isMissing = isEmpty && !def.nullable && !isOffered(def.json_schema, value);
  if (isMissing || isUnchosen(value, def.json_schema))
    return t("applets.runtimeInputs.requireHelp", { name: def.handle });
  // These stand for files that the run gets in another form.
  if (kind === "dir" && Array.isArray(value)) return undefined;
  if (kind === "file" && isCloudFilePath(value)) return undefined;
  return (await validateHandleValue(value, def, language, checks))?.message;
}

/** Who writes plain words sees how JSON has them. */
function faultOfJson({ text, isTooLong }: UnreadableJson, t: PageTranslate): string {
  if (isTooLong) return t("applets.longNumber");
  const words = text.trim();
  // A text such as `[1,` was meant as JSON, so it is called invalid. Plain words such as hello are
  // shown back in quotes, as "hello".
  if (/^["'[{]/.test(words)) return t("applets.invalidJSON");
  // Of 45 characters the first 40 are shown with an ellipsis.
  const shown = words.length > 40 ? `${words.slice(0, 40)}…` : words;
  return t("applets.unquotedText", { text: JSON.stringify(shown) });
}
