import { equalData } from "#/base/equality";
import { isRecord } from "#/base/is-record";
import { tryParseJson } from "#/base/json";
import { isPathInside, posixPath } from "#/base/posix-path";
import { fieldsOf, textOf } from "#/base/read-fields";
import { isManifestPath, manifestFolder, parseManifestPath } from "../../../model/identifiers";
import type { ProjectReader } from "./project-reader";

type Texts = ReadonlyMap<string, string>;

/** What belongs to something though it stands elsewhere. */
export interface Belongings {
  /** Scripts, and the slotflows that fill slots, by path. */
  readonly files: Texts;
  /** What texts say in each language, by the path of the table and the key. */
  readonly translations: ReadonlyMap<string, Texts>;
}

/** Finds what belongs to the nodes or comments in a piece of a manifest or its layout. */
export function belongingsOf(
  files: Texts,
  manifestPath: string,
  piece: string,
  reader: ProjectReader,
): Belongings {
  const found = { files: new Map<string, string>(), translations: new Map<string, Map<string, string>>() };
  const { packageDir = "" } = parseManifestPath(manifestPath) ?? {};
  const tables = ["en", "zh-CN"].map((language) => `${packageDir}/zv-locales/${language}.json`);
  const slotflows = new Set<string>();
  const add = (path: string, text: string | undefined) => {
    if (text === undefined || found.files.has(path)) return;
    found.files.set(path, text);
    if (isManifestPath(path)) search(path, text);
  };
  const search = (from: string, text: string) => {
    for (const [, entry] of text.matchAll(/\bentry: *["']?([^"'\n,}]+)/g)) {
      const path = posixPath.resolve(posixPath.dirname(from), entry!.trim());
      add(path, files.get(path));
    }
    for (const [, name] of text.matchAll(/\bslotflow: *["']?(?:self::)?([^"'\n,}]+)/g)) {
      const folder = posixPath.join(manifestFolder(packageDir, "slotflow"), name!.trim());
      if (slotflows.has(folder)) continue;
      slotflows.add(folder);
      for (const [path, own] of files) if (isPathInside(path, folder)) add(path, own);
    }
    const keys = new Set(Array.from(text.matchAll(/%([^%\n]+)%/g), ([, key]) => key!));
    for (const path of keys.size > 0 ? tables : []) {
      const table = fieldsOf(reader.table(files.get(path)));
      const texts = found.translations.get(path) ?? new Map<string, string>();
      for (const key of keys) if (textOf(table[key]) !== undefined) texts.set(key, textOf(table[key])!);
      if (texts.size > 0) found.translations.set(path, texts);
    }
  };
  search(manifestPath, piece);
  return found;
}

/** Whether both say the same, wherever things stand on the canvas. */
export function areSame(a: Belongings, b: Belongings): boolean {
  const [own, others] = [a, b].map(({ files, translations }) => [
    [...files].filter(([path]) => !path.endsWith(".ui.zv.json")),
    Array.from(translations, ([path, texts]) => [path, [...texts]]),
  ]);
  return equalData(own, others);
}

/** Puts back what is missing. */
export function restore(files: Map<string, string>, belongings: Belongings): void {
  for (const [path, text] of belongings.files) if (!files.has(path)) files.set(path, text);
  for (const [path, texts] of belongings.translations) {
    const table = tryParseJson(files.get(path) || "{}");
    if (!isRecord(table) || [...texts.keys()].every((key) => Object.hasOwn(table, key))) continue;
    files.set(path, `${JSON.stringify({ ...Object.fromEntries(texts), ...table }, undefined, 2)}\n`);
  }
}
