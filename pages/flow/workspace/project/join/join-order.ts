import { sameItems } from "#/base/equality";
import { commonItems } from "./common-items";

/**
 * The names of both lists in one order. What only one has moved or added stands where that one has put it: behind the same
 * neighbour. Where both have moved the same, it stands where `first` has it.
 */
export function joinOrder(
  base: readonly string[],
  first: readonly string[],
  second: readonly string[],
): readonly string[] {
  if (sameItems(first, second)) return first;
  const known = new Set(base);
  const movedByFirst = movedNames(base, first);
  const movedBySecond = movedNames(base, second);
  const present = new Set(second);
  const order = first.filter(
    (name) => !movedBySecond.has(name) || movedByFirst.has(name) || !known.has(name),
  );
  const placed = new Set(order);
  const isNewOfFirst = (name: string | undefined) =>
    name !== undefined && !known.has(name) && !present.has(name);
  let position = 0;
  for (const name of second) {
    if (placed.has(name)) {
      const found = order.indexOf(name, position);
      position = (found < 0 ? order.indexOf(name) : found) + 1;
      continue;
    }
    while (isNewOfFirst(order[position])) position++;
    order.splice(position++, 0, name);
    placed.add(name);
  }
  return order;
}

/** Those that don't stand among the others as they did before, new ones too. */
function movedNames(base: readonly string[], names: readonly string[]): ReadonlySet<string> {
  const moved = new Set(names);
  for (const [, index] of commonItems(base, names)) moved.delete(names[index]!);
  return moved;
}
