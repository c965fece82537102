import { equalData } from "#/base/equality";
import { isRecord } from "#/base/is-record";
import { tryParseJson } from "#/base/json";
import { parseYaml, writeYaml } from "../../../model/manifest/yaml-text";
import { joinLines } from "./join-lines";
import { joinParts, type Tell } from "./join-parts";
import { JsonPart } from "./json-part";
import { YamlPart } from "./yaml-part";

type JoinText = (base: string, first: string, second: string, tell: Tell) => string;

/** Joins what two have changed in one file. Where both have changed the same, that of `first` stays. */
export function joinText(path: string, base: string, first: string, second: string, tell: Tell): string {
  if (first === second || second === base) return first;
  if (first === base) return second;
  return joinerOf(path)(base, first, second, tell);
}

function joinerOf(path: string): JoinText {
  if (/\.zv\.ya?ml$/.test(path)) return joinManifests;
  return /\.ui\.zv\.json$|\/zv-locales\/[^/]+\.json$/.test(path) ? joinTables : joinPlainTexts;
}

function joinManifests(base: string, first: string, second: string, tell: Tell): string {
  const told: Parameters<Tell>[] = [];
  try {
    const [former, own, other] = [base, first, second].map((text) => YamlPart.ofFile(toPlainYaml(text)));
    for (const side of [own!, other!]) side.checkChanges(former!);
    const { text } = joinParts(former, own, other, [], (...value) => told.push(value))!.lines;
    for (const value of told) tell(...value);
    return first.includes("\r\n") ? text.replaceAll("\n", "\r\n") : text;
  } catch {
    return joinBrokenManifests(base, first, second, tell);
  }
}

/** Somebody may be in the middle of writing one by hand. But who has a file that opens keeps it so. */
function joinBrokenManifests(base: string, first: string, second: string, tell: Tell): string {
  const { text, lost } = joinLines(base, first, second);
  const opens = (manifest: string) => parseYaml(manifest).errors.length === 0;
  if (opens(first) && !opens(text)) {
    tell([], second);
    return first;
  }
  for (const passage of lost) tell([], passage);
  return text;
}

/** With plain line ends, and without references from one place of the file to another, which must stand together. */
function toPlainYaml(text: string): string {
  const plain = text.replaceAll("\r\n", "\n").replace(/(?<!\n)$/, "\n");
  const hasReferences = /(?:^|[\s[{,])&[^\s&]/m.test(plain) && /(?:^|[\s[{,])\*[^\s*]/m.test(plain);
  return hasReferences ? writeYaml(parseYaml(plain)) : plain;
}

/** Layouts, and the texts of a package in one language. */
function joinTables(base: string, first: string, second: string, tell: Tell): string {
  const [former, own, other] = [base, first, second].map((text) => tryParseJson(text.trim() || "{}"));
  if (!isRecord(own) || !isRecord(other)) {
    if (isRecord(other)) return second;
    tell([], second);
    return first;
  }
  const parts = [former, own, other].map((value) => new JsonPart("", isRecord(value) ? value : {}));
  const { value } = joinParts(parts[0], parts[1], parts[2], [], tell)!;
  if (equalData(value, own)) return first;
  if (equalData(value, other)) return second;
  const [, indent = "  "] = /^\{\r?\n([ \t]+)/.exec(first) ?? [];
  return JSON.stringify(value, undefined, indent) + (first.endsWith("\n") ? "\n" : "");
}

function joinPlainTexts(base: string, first: string, second: string, tell: Tell): string {
  const { text, lost } = joinLines(base, first, second);
  for (const passage of lost) tell([], passage);
  return text;
}
