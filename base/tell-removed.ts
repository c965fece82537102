import { attempt } from "./attempt";
import { untracked } from "./cell";

/** Tells the owner of a collection, once each, which values have left it. One that only moved is among `present`. */
export function tellRemoved<T>(
  onRemoved: ((value: T) => void) | undefined,
  removed: Iterable<T>,
  present: Iterable<T> = [],
): void {
  if (!onRemoved) return;
  const staying = new Set(present);
  for (const value of new Set(removed)) {
    if (!staying.has(value))
      attempt("[tellRemoved] a release failed", () => untracked(() => onRemoved(value)));
  }
}
