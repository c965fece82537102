import { isMap, isScalar, isSeq, type Node } from "yaml";
import { parseYaml, writeYaml } from "../../../model/manifest/yaml-text";
import { type Lines, shift } from "./yaml-lines";

/** The value that some lines of a file hold. Fails where they can't be parsed. */
export function readValue({ text, kind }: Lines): Node | null | undefined {
  const { contents, errors } = parseYaml(text);
  if (errors[0]) throw errors[0];
  if (kind === "file") return contents;
  const [entry] = isMap(contents) || isSeq(contents) ? contents.items : [];
  return (kind === "field" ? (entry as { value?: Node } | undefined)?.value : entry) as Node | undefined;
}

/** The name of a field whose key has a rare form. */
export function readRareKey({ text }: Lines): string {
  const { contents, errors } = parseYaml(text);
  const key = isMap(contents) ? contents.items[0]?.key : undefined;
  if (errors[0] || !isScalar(key)) throw errors[0] ?? new Error("The file has lines that are no field");
  return String(key.value);
}

/** The same with each entry of a list or map on lines of its own, where they stood within one. */
export function asBlock(lines: Lines): Lines {
  const text = writeYaml(parseYaml(shift(lines.text, -lines.column)));
  return { ...lines, text: shift(text, lines.column) };
}

/** A text that is the same for all spellings of a value. A number counts with all its digits. */
export function meaningOf(value: unknown): string {
  if (isScalar(value)) {
    if (typeof value.value === "string") return JSON.stringify(value.value);
    return isNothing(value) ? "" : (value.source ?? String(value.value));
  }
  if (isSeq(value)) return `[${value.items.map(meaningOf).join()}]`;
  if (!isMap(value)) return "";
  return `{${value.items.map(({ key, value: own }) => `${meaningOf(key)}:${meaningOf(own)}`).join()}}`;
}

export function isNothing(value: unknown): boolean {
  return !value || (isScalar(value) && value.value === null);
}
