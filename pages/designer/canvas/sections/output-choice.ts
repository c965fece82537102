import type { OutputHistoryEntry } from "#/pages/designer/core/run/node-run";

/** What somebody wants to see of the results of a node. */
export interface OutputChoice {
  /** One output alone; nothing for all of them. */
  readonly handle: string | undefined;
  /** The id of an entry; nothing for the newest one. */
  readonly entryId: string | undefined;
}

export const anyOutput: OutputChoice = { handle: undefined, entryId: undefined };

const holds = ({ values }: OutputHistoryEntry, handle: string) => Object.hasOwn(values, handle);

/** Those that hold the output, in their order. */
export function entriesWith(
  entries: readonly OutputHistoryEntry[],
  handle: string | undefined,
): readonly OutputHistoryEntry[] {
  return handle === undefined ? entries : entries.filter((entry) => holds(entry, handle));
}

/** The outputs of all entries, in the order in which they came first. */
export function outputNames(entries: readonly OutputHistoryEntry[]): readonly string[] {
  return [...new Set(entries.flatMap(({ values }) => Object.keys(values)))];
}

export function chosenEntry(
  entries: readonly OutputHistoryEntry[],
  { handle, entryId }: OutputChoice,
): OutputHistoryEntry | undefined {
  return entries.find(({ id }) => id === entryId) ?? entriesWith(entries, handle).at(-1) ?? entries[0];
}

/** An entry without the output isn't shown any longer. */
export function chooseOutput(
  entries: readonly OutputHistoryEntry[],
  { entryId }: OutputChoice,
  handle: string | undefined,
): OutputChoice {
  const isLeft = entriesWith(entries, handle).some(({ id }) => id === entryId);
  return { handle, entryId: isLeft ? entryId : undefined };
}
