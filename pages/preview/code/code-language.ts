import { posixPath } from "#/base/posix-path";

/** What the editor can colour. */
export type CodeLanguage = "javascript" | "typescript" | "python" | "json" | "yaml" | "markdown";

const languages: ReadonlyMap<string, CodeLanguage> = new Map([
  [".js", "javascript"],
  [".mjs", "javascript"],
  [".cjs", "javascript"],
  [".jsx", "javascript"],
  [".ts", "typescript"],
  [".mts", "typescript"],
  [".tsx", "typescript"],
  [".py", "python"],
  [".json", "json"],
  [".yaml", "yaml"],
  [".yml", "yaml"],
  [".md", "markdown"],
]);

/** The language of a file, by its name; nothing for plain text. */
export function codeLanguageOf(path: string): CodeLanguage | undefined {
  return languages.get(posixPath.extname(path).toLowerCase());
}
