import { textOf } from "#/base/read-fields";
import { splitFileName } from "#/pages/client/uploads/split-file-name";
import { CLOUD_STORAGE_PATH } from "#/pages/client/workspace-paths";
import { offeredFiltersOf } from "#/pages/flow/model/file-filter";
import type { JsonSchema } from "#/pages/flow/model/handle-definition";

/** A path as people write it: without the place where all of them lie. */
export function typedPathOf(value: unknown): string {
  const path = textOf(Array.isArray(value) ? value[0] : value) ?? "";
  return path.startsWith(`${CLOUD_STORAGE_PATH}/`) ? path.slice(CLOUD_STORAGE_PATH.length + 1) : path;
}

/** What a run gets for a typed path. One that names its place keeps it. */
export function storedPathOf(typed: string): string {
  if (typed.startsWith("/zavik-driver/")) return typed;
  const path = typed.replace(/^\/+/, "");
  return path && `${CLOUD_STORAGE_PATH}/${path}`;
}

/** The kinds of files that a schema allows, without a dot. */
export function extensionsOf(schema: JsonSchema | undefined): readonly string[] {
  const extensions = offeredFiltersOf(schema).flatMap((filter) => filter.extensions);
  return [...new Set(extensions)].filter((extension) => extension !== "*");
}

/** Parts a path from its extension, if that is one of those allowed. Folders may have dots in their names. */
export function splitSavePath(
  path: string,
  extensions: readonly string[],
): readonly [base: string, extension?: string] {
  const [, extension] = splitFileName(path.slice(path.lastIndexOf("/") + 1));
  return extensions.includes(extension) ? [path.slice(0, -extension.length - 1), extension] : [path];
}

/** Adds an extension, unless there is no name yet, as in "photos/". */
export function addExtension(path: string, extension: string | undefined): string {
  return path && !path.endsWith("/") && extension ? `${path}.${extension}` : path;
}

/** Tells the files apart that one form after the other has made. */
export const markOfTime = (now: number): string => `_${String(now).slice(-8)}`;

/**
 * Where a file is proposed to go: among those of the user, and with the first extension allowed if it has none. A mere name gets a
 * mark: the user may have a file that is called so.
 */
export function proposedSavePath(value: unknown, schema: JsonSchema | undefined, now: number): unknown {
  const extensions = extensionsOf(schema);
  if (typeof value !== "string" || extensions.length === 0) return value;
  const [base, extension = extensions[0]] = splitSavePath(value, extensions);
  const mark = markOfTime(now);
  const path = storedPathOf(base);
  const isNew = path === base || path === "" || path.endsWith("/") || path.endsWith(mark);
  return addExtension(isNew ? path : path + mark, extension);
}
