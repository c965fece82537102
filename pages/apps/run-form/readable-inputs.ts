import { isCloudFilePath } from "#/pages/client/workspace-paths";
import type { InputHandleDef } from "#/pages/flow/model/handle-definition";
import type { WebStore } from "#/pages/session/web-store";
import { cloudFileLinks } from "#/pages/storage/cloud-file-links";
import { inputFieldKindOf } from "./input-field-kind";
import { inputsOf, type InputValues, type RunnableBlock, shownFromStart, valueOf } from "./input-values";

type LinkFiles = (paths: readonly string[]) => Promise<readonly string[]>;

/**
 * What a run gets: each goes through here. Values that name files of the user's cloud storage get links, which work for an hour:
 * so ask anew before each run, and keep the values themselves.
 */
export function readableInputs(
  webStore: WebStore,
  blockInfo: RunnableBlock,
  values: InputValues,
): Promise<InputValues> {
  return linkInputFiles(blockInfo, values, (paths) => cloudFileLinks(webStore, paths));
}

export async function linkInputFiles(
  blockInfo: RunnableBlock,
  values: InputValues,
  linkFiles: LinkFiles,
): Promise<InputValues> {
  const linked = inputsOf(blockInfo).map(async (def) => {
    const { handle, json_schema } = def;
    const value = valueForRun(def, valueOf(values, handle));
    const kind = inputFieldKindOf(json_schema);
    if (kind === "file" && isCloudFilePath(value)) return [handle, (await linkFiles([value]))[0]] as const;
    if ((kind !== "dir" && kind !== "files") || !Array.isArray(value)) return [handle, value] as const;
    const links = value.map(async (entry: unknown) =>
      isCloudFilePath(entry) ? linkFiles([entry]) : [entry],
    );
    return [handle, (await Promise.all(links)).flat()] as const;
  });
  return Object.fromEntries((await Promise.all(linked)).filter(([, value]) => value !== undefined));
}

/** The cloud gives an absent value the package's own default. So a run is told that itself, as a form would show it, or null. */
function valueForRun(def: InputHandleDef, given: unknown): unknown {
  if (given !== undefined || def.value === undefined) return given;
  return shownFromStart(def.value, def) ?? null;
}
