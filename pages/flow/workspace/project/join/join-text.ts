/*
 * Joins two edited texts of one file, choosing the way by its path: manifests as parts of YAML,
 * tables and layouts as JSON values, and the rest line by line. Values that give way are reported
 * through `tell`, while the joined text is returned. A manifest that can't be joined by its parts
 * falls back to lines, so a text comes out even then.
 */
import { equalData } from "#/base/equality";
import { isRecord } from "#/base/is-record";
import { fieldsOf } from "#/base/read-fields";
import { parseYaml } from "../../../model/yaml/yaml-text";
import { withChosenPlaces } from "./chosen-places";
import { joinLines } from "./join-lines";
import { joinParts, type Tell } from "./join-parts";
import { JsonPart } from "./json-part";
import type { ProjectReader } from "./project-reader";
import { isTable } from "./rename-things";

interface TextsToJoin {
  readonly base: string;
  /** Whose value stays where both have changed the same. */
  readonly first: string;
  readonly second: string;
  readonly reader: ProjectReader;
  readonly tell: Tell;
}

/** Joins what two have changed in one file. */
export function joinText(path: string, texts: TextsToJoin): string {
  if (/\.zv\.ya?ml$/.test(path)) return joinManifests(texts);
  if (isTable(path)) return joinTables(texts);
  if (!/\.ui\.zv\.json$|\/\.storage\.json$/.test(path)) return joinPlainTexts(texts);
  // Nobody would copy places, widths and what is folded.
  const tell: Tell = (place, value) =>
    place[0] === "commentNodes" && isText(place.at(-1)) && texts.tell(place, value);
  return joinTables({ ...texts, tell });
}

const isText = (key: string | undefined) => key === "title" || key === "content";

function joinManifests({ reader, tell, ...texts }: TextsToJoin): string {
  const { base, first, second } = texts;
  // Held back until the whole join has succeeded. If something throws halfway, the join by lines
  // reports its own losses, and those found so far would be told as well.
  const told: Parameters<Tell>[] = [];
  try {
    const [former, own, other] = [base, first, second].map((text) => reader.manifest(text));
    for (const side of [own!, other!]) side.checkChanges(former!);
    const { text } = joinParts(former, own, other, [], (...value) => told.push(value))!.lines;
    for (const value of told) tell(...value);
    return first.includes("\r\n") ? text.replaceAll("\n", "\r\n") : text;
  } catch {
    return joinBrokenManifests({ reader, tell, ...texts });
  }
}

/** Somebody may be in the middle of writing one by hand. But who has a file that opens keeps it so. */
function joinBrokenManifests({ base, first, second, tell }: TextsToJoin): string {
  const { text, lost } = joinLines(base, first, second);
  const opens = (manifest: string) => parseYaml(manifest).errors.length === 0;
  // Two edits that open by themselves can give lines that don't open together. Then the first text
  // stays whole and all of the second is told as lost. If the first didn't open either, the joined
  // lines are kept.
  if (opens(first) && !opens(text)) {
    tell([], second);
    return first;
  }
  for (const passage of lost) tell([], passage);
  return text;
}

/** Layouts, the texts of a package in one language, and what designers remember. */
function joinTables({ base, first, second, reader, tell }: TextsToJoin): string {
  const [former, own, other] = [base, first, second].map((text) => reader.table(text));
  // A text that holds no record can't be joined by keys: the readable one wins, even if it is the
  // second. If neither is readable, the first stays.
  if (!isRecord(own) || !isRecord(other)) {
    if (isRecord(other)) return second;
    tell([], second);
    return first;
  }
  const before = fieldsOf(former);
  const sides = [before, withChosenPlaces(own, other, before), withChosenPlaces(other, own, before)];
  const parts = sides.map((value) => new JsonPart("", value));
  const { value } = joinParts(parts[0], parts[1], parts[2], [], tell)!;
  // An unchanged value keeps the text it came from, with its own spacing; only a value that
  // differs from both is written anew.
  if (equalData(value, own)) return first;
  if (equalData(value, other)) return second;
  // Takes the indent of the first line after the opening brace, so a file indented by four spaces
  // stays so. Without such a line, as in JSON on one line, it is two spaces.
  const [, indent = "  "] = /^\{\r?\n([ \t]+)/.exec(first) ?? [];
  return JSON.stringify(value, undefined, indent) + (first.endsWith("\n") ? "\n" : "");
}

function joinPlainTexts({ base, first, second, tell }: TextsToJoin): string {
  const { text, lost } = joinLines(base, first, second);
  // Plain text has no keys to point at, so the place is empty.
  for (const passage of lost) tell([], passage);
  return text;
}
