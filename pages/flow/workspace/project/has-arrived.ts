import { parse } from "yaml";
import { equalData } from "#/base/equality";
import { isRecord } from "#/base/is-record";
import { tryParseJson } from "#/base/json";
import type { FileChanges } from "#/base/save-queue";
import type { Texts } from "./join/join-files";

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
  const changed = [...sent].filter(([path, text]) => !isSameText(before.get(path) ?? null, text));
  if (changed.every(([path, text]) => isSameText(now.get(path) ?? null, text))) return true;
  if (saves !== undefined && saves < 2) return false;
  let evidence = 0;
  for (const [path, text] of changed) {
    const [former, own, present] = [before.get(path), text, now.get(path)].map((each) =>
      factsOf(path, each ?? ""),
    ) as [Facts, Facts, Facts];
    for (const place of new Set([...former.keys(), ...own.keys()])) {
      const [old, fresh, found] = [former.get(place), own.get(place), present.get(place)];
      if (old === fresh) continue;
      // Hardly anybody changes a value back to what it was.
      if (old !== undefined && found === old) return false;
      // What nobody has placed gets the same place in every window.
      if (old === undefined && place.includes("/rfNode/")) continue;
      if (fresh !== undefined && isTelling(fresh)) evidence += found === fresh ? 1 : -1;
    }
  }
  return evidence > 0;
}

type Facts = ReadonlyMap<string, string>;

/** Whether two people would hardly enter the same by chance. Things of one kind begin with the same names and values. */
const isTelling = (value: string): boolean =>
  /\d\.\d|\d\d[1-9](?!\d)|\w{3}.*\W.*\w{3}/.test(value) && !/#|^:.*:$/.test(value);

/** Every value of a document by its place, or every line of a text. */
function factsOf(path: string, text: string): Facts {
  const facts = new Map<string, string>();
  const walk = (value: unknown, place: string): void => {
    if (Array.isArray(value)) value.forEach((item, index) => walk(item, `${place}/${nameOf(item) ?? index}`));
    else if (isRecord(value)) for (const [key, own] of Object.entries(value)) walk(own, `${place}/${key}`);
    else facts.set(place, String(value));
  };
  try {
    if (/\.(ya?ml|json)$/.test(path)) walk(parse(text), "");
    else for (const line of text.split("\n")) facts.set(line.trim(), line.trim());
  } catch {
    for (const line of text.split("\n")) facts.set(line.trim(), line.trim());
  }
  return facts;
}

function nameOf(item: unknown): unknown {
  return isRecord(item) ? (item["node_id"] ?? item["handle"]) : undefined;
}

/** A service may write JSON in its own way. */
function isSameText(a: string | null, b: string | null): boolean {
  if (a === b) return true;
  if (!a?.startsWith("{") || !b?.startsWith("{")) return false;
  const data = tryParseJson(a);
  return data !== undefined && equalData(data, tryParseJson(b));
}
