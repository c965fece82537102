import { equalData } from "#/base/equality";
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
 * Whether a save has arrived that was never answered. Others may have gone on from there: then its changes are found among
 * theirs. Where nothing tells it for sure, it hasn't: to send something twice costs less than to lose it.
 */
export function hasArrived({ before, sent, now, saves }: SilentSave): boolean {
  const changed = [...sent].filter(([path, text]) => !isSameText(before.get(path) ?? null, text));
  const isThere = ([path, text]: (typeof changed)[number]) => isSameText(now.get(path) ?? null, text);
  if (changed.every(isThere)) return true;
  if (saves !== undefined && saves < 2) return false;
  let evidence = 0;
  for (const change of changed) {
    const [path, text] = change;
    const [former, present] = [before.get(path) ?? null, now.get(path) ?? null];
    if (isThere(change)) evidence += 10;
    else if (isSameText(former, present)) evidence -= 10;
    else evidence += compareLines(former ?? "", text ?? "", present ?? "");
  }
  return evidence > 0;
}

/** How many of the lines that the save has changed are as it left them, less those that are as they were. */
function compareLines(before: string, sent: string, now: string): number {
  const [former, own, present] = [before, sent, now].map(linesOf) as [Lines, Lines, Lines];
  let evidence = 0;
  for (const line of new Set([...former, ...own])) {
    if (former.has(line) === own.has(line)) continue;
    evidence += present.has(line) === own.has(line) ? 1 : -1;
  }
  return evidence;
}

type Lines = ReadonlySet<string>;

const linesOf = (text: string): Lines => new Set(text.split("\n").map((line) => line.trim()));

/** A service may write JSON in its own way. */
function isSameText(a: string | null, b: string | null): boolean {
  if (a === b) return true;
  if (!a?.startsWith("{") || !b?.startsWith("{")) return false;
  const data = tryParseJson(a);
  return data !== undefined && equalData(data, tryParseJson(b));
}
