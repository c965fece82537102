import { shownLine } from "#/base/foreign-text/shown-line";
import { posixPath } from "#/base/posix-path";

/** A kind of files that a dialog offers. */
export interface FileFilter {
  readonly name: string;
  /** Without their dots; "*" stands for any file. */
  readonly extensions: readonly string[];
}

const longestList = 3;

/** "Text (*.txt, *.md)". The first of `all` may be the others together: then its list is cut short. */
export function fileFilterLabel(filter: FileFilter, all: readonly FileFilter[] = []): string {
  const { name, extensions } = filter;
  const [first, ...others] = all;
  const isSum = filter === first && isSumOf(extensions, others);
  const written = extensions.map((extension) => (extension === "*" ? "*" : `*.${extension}`));
  const isCut = isSum && written.length > longestList;
  return shownLine(`${name} (${(isCut ? [...written.slice(0, longestList), "..."] : written).join(", ")})`);
}

function isSumOf(extensions: readonly string[], others: readonly FileFilter[]): boolean {
  const own = new Set(extensions);
  const together = new Set(others.flatMap((other) => other.extensions).filter((each) => each !== "*"));
  return own.size === together.size && extensions.every((each) => together.has(each));
}

/** Whether a file's name has one of the extensions. */
export function matchesExtensions(fileName: string, extensions: readonly string[]): boolean {
  const own = extensionOf(fileName).toLowerCase();
  return extensions.some((each) => each === "*" || (own !== "" && each.toLowerCase() === own));
}

/** The position of the filter that a dialog begins with. */
export function filterForFileName(filters: readonly FileFilter[], fileName: string): number {
  const extension = extensionOf(fileName);
  const fitting = filters.findIndex(({ extensions }) => extensions.includes(extension));
  return Math.max(0, fitting);
}

/** The position of the filter under which a file is saved whose name has been chosen or written. */
export function filterAfterName(filters: readonly FileFilter[], fileName: string, current: number): number {
  const extension = extensionOf(fileName);
  if (!extension) return current;
  const fitting = filters.findIndex(({ extensions }) =>
    ["*", extension].some((each) => extensions.includes(each)),
  );
  return fitting < 0 ? current : fitting;
}

/** The name after another filter has been chosen. An extension that no filter knows is meant as it is. */
export function nameAfterFilter(filters: readonly FileFilter[], fileName: string, chosen: number): string {
  const { extensions } = filters[chosen]!;
  const isKnown = filters.some(
    (filter) => !filter.extensions.includes("*") && matchesExtensions(fileName, filter.extensions),
  );
  const changes = extensionOf(fileName) === "" || (isKnown && !matchesExtensions(fileName, extensions));
  const [first] = extensions;
  return (changes && first !== undefined && first !== "*" && replaceExtension(fileName, first)) || fileName;
}

/** What the file will be called when its name has been written without an extension. */
export function savedFileName(
  fileName: string,
  { extensions }: FileFilter = { name: "", extensions: [] },
): string {
  const [first] = extensions;
  if (first === undefined || extensions.includes("*") || extensionOf(fileName)) return fileName;
  return replaceExtension(fileName, first) ?? `${fileName}.${first}`;
}

export const extensionOf = (fileName: string): string => posixPath.extname(fileName).slice(1);

/** Nothing for a name without a dot. */
function replaceExtension(fileName: string, extension: string): string | undefined {
  const dot = fileName.lastIndexOf(".");
  return dot < 0 ? undefined : `${fileName.slice(0, dot)}.${extension}`;
}
