import { equalData } from "#/base/equality";
import { isRecord } from "#/base/is-record";
import { tryParseJson } from "#/base/json";
import type { FileChanges } from "#/base/save-queue";
import { readYaml } from "../../model/yaml/yaml-text";
import type { Texts } from "./join/join-files";
import { newPathOf } from "./join/new-path";
import { findRenamedFolder } from "./renamed-folder";

interface SilentSave {
  /** What the cloud had when the save was sent. */
  readonly before: Texts;
  /** All that was sent: either the whole of it has arrived, or nothing. */
  readonly sent: FileChanges;
  readonly now: Texts;
  /** How many saves the cloud has taken since, if that is known. */
  readonly saves: number | undefined;
}

/**
 * Whether a save has arrived that was never answered. Others may have gone on from there: then what it has changed is found
 * among theirs. Where nothing tells it, it hasn't: to send something twice costs less than to lose it.
 */
export function hasArrived({ before, sent, now, saves }: SilentSave): boolean {
  const changed = [...sent].filter(
    ([path, text]) => !isOwnLook(path) && !isSameText(before.get(path) ?? null, text),
  );
  if (changed.every(([path, text]) => isSameText(now.get(path) ?? null, text))) return true;
  if (saves !== undefined && saves < 2) return false;

  const left = new Map([...before].filter(([path]) => sent.get(path) === null));
  const isNews = (value: string) => ![...before.values()].some((text) => text.includes(value));
  const parts = changed.flatMap(([path, text]) => {
    const come = () => new Map([...now].filter(([own]) => !before.has(own)));
    const found =
      now.get(path) ?? (text === null ? undefined : renamedText(path, before.get(path) ?? text, come()));
    // Who renames a flow or block sends all that it says again. Two would hardly give it the same name.
    const isCopied = !before.has(path) && now.has(path);
    const former =
      before.get(path) ?? (text === null || isCopied ? undefined : renamedText(path, text, left));
    return changedParts(
      path,
      [former, text, found],
      (value) => isTelling(value) && (isCopied || isNews(value)),
    );
  });
  // Hardly anybody changes a value back to what it was.
  if (parts.some(({ isUndone }) => isUndone)) return false;
  // What nobody has placed on the canvas gets the same place in every window.
  const names = new Set(parts.filter(({ isPlace }) => !isPlace).map(({ name }) => name));
  // Others go on from what has come, so what is missing tells less.
  const weights = parts.map(({ name, isPlace, isThere, evidence }) =>
    isPlace && !names.has(name) ? 0 : isThere ? evidence : -0.5,
  );
  return weights.reduce((sum, weight) => sum + weight, 0) > 0;
}

/** Windows of one size store the same there, whoever works in them. */
const isOwnLook = (path: string): boolean => path.includes("/.zavik/");

/** The same file in the folder that has another name among these files. */
function renamedText(path: string, text: string, files: Texts): string | undefined {
  const folder = findRenamedFolder(path, text, files);
  return folder && files.get(newPathOf(path, [folder]));
}

/** A value that was changed, or the largest new thing around a new one: a node, a comment, a line. */
interface ChangedPart {
  readonly name: string;
  /** All of it is as it was sent. */
  isThere: boolean;
  /** Something is as it was before. */
  isUndone: boolean;
  /** What it is worth that it's there. */
  evidence: number;
  /** It's where a node stands that had no place before. */
  readonly isPlace: boolean;
}

type Three = readonly (string | null | undefined)[];

function changedParts(path: string, texts: Three, isOwn: (value: string) => boolean): readonly ChangedPart[] {
  const [before, sent, now] = texts.map((text) => factsOf(path, text)) as [Facts, Facts, Facts];
  const known = new Set([...before.keys()].flatMap(placesAround));
  const parts = new Map<string, ChangedPart>();
  for (const place of new Set([...before.keys(), ...sent.keys()])) {
    const [old, fresh, found] = [before, sent, now].map((facts) => facts.get(place));
    if (old === fresh) continue;
    const name = placesAround(place).find((around) => !known.has(around)) ?? place;
    const isPlace = path.endsWith(".ui.zv.json") && old === undefined && /^(nodes|pseudoNodes)\n/.test(name);
    const part = parts.get(name) ?? { name, isThere: true, isUndone: false, evidence: 0, isPlace };
    parts.set(name, part);
    if (found !== fresh) part.isThere = false;
    if (old !== undefined && found === old && (fresh !== undefined || isTelling(old))) part.isUndone = true;
    if (fresh === undefined) continue;
    if (isOwn(fresh)) part.evidence = 2;
    else if (old !== undefined) part.evidence = 0.5;
  }
  if (isDocument(path) || texts[0] !== undefined) return [...parts.values()];
  // A new script begins as others do.
  const isThere = [...parts.values()].every((part) => part.isThere);
  return [{ name: path, isThere, isUndone: false, evidence: 0, isPlace: false }];
}

/** Whether two people would hardly enter the same by chance. Things of one kind begin with the same names and values. */
const isTelling = (value: string): boolean =>
  /\d\.\d|\d\d[1-9](?!\d)|\w{3}\W[^]*\w{3}|\p{Script=Han}{4}/u.test(value) && !/#|^:.*:$/.test(value);

type Facts = ReadonlyMap<string, string>;

const isDocument = (path: string): boolean => /\.(ya?ml|json)$/.test(path);

/** Every value of a document by its place, or every line of a text. */
function factsOf(path: string, text: string | null | undefined): Facts {
  const facts = new Map<string, string>();
  if (!text) return facts;
  const walk = (value: unknown, place: readonly string[]): void => {
    if (Array.isArray(value))
      value.forEach((item, index) => walk(item, [...place, nameOf(item) ?? `${index}`]));
    else if (isRecord(value)) for (const [key, own] of Object.entries(value)) walk(own, [...place, key]);
    else facts.set(place.join("\n"), String(value));
  };
  try {
    if (isDocument(path)) {
      walk(readYaml(text), []);
      return facts;
    }
  } catch {
    // Its lines tell something too.
  }
  return new Map(text.split("\n").map((line) => [line.trim(), line.trim()]));
}

/** From the outermost to the place itself. Lists that every file may have are no things of their own. */
function placesAround(place: string): readonly string[] {
  const keys = place.split("\n");
  const first = /^(nodes|pseudoNodes|commentNodes|slot_nodes)$/.test(keys[0]!) ? 2 : 1;
  return keys.slice(first - 1).map((_, index) => keys.slice(0, first + index).join("\n"));
}

function nameOf(item: unknown): string | undefined {
  const name = isRecord(item) ? (item["node_id"] ?? item["handle"]) : item;
  return typeof name === "string" ? name : undefined;
}

/** A service may write JSON in its own way. */
function isSameText(a: string | null, b: string | null): boolean {
  if (a === b) return true;
  if (!a?.startsWith("{") || !b?.startsWith("{")) return false;
  const data = tryParseJson(a);
  return data !== undefined && equalData(data, tryParseJson(b));
}
