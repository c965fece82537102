import type { Readable } from "#/base/cell";
import type { SchemaAnswer, SchemaQuestion } from "../model/schema-check/check-by-schema";
import { needsCheck } from "../model/schema-check/needs-check";
import { lacksOptions } from "../model/schema-options";
import type { HandleSurroundings } from "./handle-source";
import type { ValueWidgetStore } from "./value-widget-store";

/** What must be asked elsewhere before a handle's value is known to be right. */
export interface HandleQuestion {
  /** Of a file or folder that should be there. */
  readonly path?: string;
  readonly bySchema?: SchemaQuestion;
}

/** Nothing for most handles. Reads cells, so derive it. */
export function questionAbout(
  widget: ValueWidgetStore,
  isConnected$: Readable<boolean>,
  language$: Readable<string>,
): HandleQuestion | undefined {
  const value = widget.value$?.value;
  const schema = widget.schema$.value;
  const path = typeof value === "string" && ["file", "dir"].includes(widget.readKind()) && value;
  const isAsked = schema && needsCheck(schema) && !lacksOptions(schema) && !isConnected$.value;
  if (!path && !isAsked) return undefined;
  const values = value === undefined ? [] : [value];
  return {
    ...(path && { path }),
    ...(isAsked && { bySchema: { schema, values, language: language$.value } }),
  };
}

/** Whether a path is there is noted for all handles. */
export async function answerAbout(
  { path, bySchema }: HandleQuestion,
  surroundings: HandleSurroundings,
): Promise<SchemaAnswer> {
  const { pathExists } = surroundings;
  const lookFor = async (wanted: string) => {
    const exists = await surroundings.checkPathExists(wanted);
    pathExists.set(wanted, exists);
  };
  const [answer] = await Promise.all([
    bySchema ? surroundings.checkBySchema(bySchema) : {},
    path && lookFor(path),
  ]);
  return answer;
}
