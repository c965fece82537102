import { isRecord } from "#/base/is-record";
import { tryParseJson } from "#/base/json";
import { persistedCell } from "#/base/persisted-cell";

// Nobody tells how far an image is, so its bar estimates that from the time it has taken. The time at which each began
// is kept, so that the bar goes on where it was when the page is opened again.

type Starts = ReadonlyMap<string, number>;

const keptForMs = 24 * 60 * 60 * 1000;
const leastMs = 80_000;

const starts$ = persistedCell<Starts>({
  key: "zavik-chat:connector-image-pending-progress:v1",
  read: readStarts,
  write: (starts) => JSON.stringify(Object.fromEntries(starts)),
});

function readStarts(text: string | null): Starts {
  const stored = tryParseJson(text ?? "");
  const entries = Object.entries(isRecord(stored) ? stored : {});
  return new Map(entries.filter((entry): entry is [string, number] => Number.isFinite(entry[1])));
}

/** When the progress with this key began: now, unless it is known already. */
export function getPendingProgressStart(key: string, now = Date.now()): number {
  // Another window may show the same image, or have begun others.
  const known = [...starts$.peek(), ...starts$.readStored()];
  const starts = new Map(known.filter(([, start]) => now - start <= keptForMs));
  const start = starts.get(key) ?? now;
  if (!starts.has(key)) starts$.set(starts.set(key, start));
  return start;
}

/** From 0 to 99: only the images themselves end it. */
export function estimateProgress(start: number, now: number, durationMs: number): number {
  return Math.min(99, Math.max(0, Math.round(((now - start) / durationMs) * 100)));
}

/** Images that were begun together don't end together, so each gets a time of its own. */
export function pendingProgressDurationMs(key: string): number {
  let hash = 0x811c9dc5;
  for (let index = 0; index < key.length; index++) {
    hash = Math.imul(hash ^ key.charCodeAt(index), 0x01000193);
  }
  return leastMs + ((hash >>> 0) % 9) * 5000;
}
