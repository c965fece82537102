/** An entry of a list of handles that is dragged, and the one below the pointer. */
interface RowDrag<Entry> {
  readonly entries: readonly Entry[];
  readonly dragged: Entry;
  readonly target: Entry;
  /** These stand in a list of their own, which the others can't enter and they can't leave. */
  readonly isAdditional: (entry: Entry) => boolean;
}

/** How far the entry would move: up below zero, and nowhere at zero. A line shows on that side of the target. */
export function dragDistance<Entry>({ entries, dragged, target, isAdditional }: RowDrag<Entry>): number {
  if (isAdditional(dragged) !== isAdditional(target)) return 0;
  return entries.indexOf(target) - entries.indexOf(dragged);
}

/** Where the entry goes when it is dropped now; nothing where it stays. */
export function dropIndex<Entry>(drag: RowDrag<Entry>): number | undefined {
  if (dragDistance(drag) === 0) return undefined;
  const { entries, target, isAdditional } = drag;
  const first = isAdditional(target) ? entries.findIndex(isAdditional) : 0;
  return entries.indexOf(target) - first;
}
