/** Beyond that many differences two lists count as different all through: to find more takes too long. */
const maxDifferences = 2000;

type Pair = readonly [number, number];

/** What two lists have in common, in the same order in both: the places of each such item. */
export function commonItems(a: readonly string[], b: readonly string[]): readonly Pair[] {
  let start = 0;
  while (start < a.length && start < b.length && a[start] === b[start]) start++;
  let [endA, endB] = [a.length, b.length];
  while (endA > start && endB > start && a[endA - 1] === b[endB - 1]) {
    endA--;
    endB--;
  }
  const middle = commonBetween(a.slice(start, endA), b.slice(start, endB));
  return [
    ...Array.from({ length: start }, (_, index): Pair => [index, index]),
    ...middle.map(([left, right]): Pair => [start + left, start + right]),
    ...Array.from({ length: a.length - endA }, (_, index): Pair => [endA + index, endB + index]),
  ];
}

/**
 * Looks for the shortest way from one list to the other, on which each step takes an item of `a` away or adds one of `b`.
 * For each number of steps it keeps how far into `a` one gets, by how many more have been taken away than added.
 */
function commonBetween(a: readonly string[], b: readonly string[]): readonly Pair[] {
  if (a.length === 0 || b.length === 0) return [];
  const reached: Int32Array[] = [];
  for (let steps = 0; steps <= Math.min(a.length + b.length, maxDifferences); steps++) {
    const ends = new Int32Array(2 * steps + 1);
    for (let lead = -steps; lead <= steps; lead += 2) {
      let left = stepFrom(reached, steps, lead).left;
      while (left < a.length && left - lead < b.length && a[left] === b[left - lead]) left++;
      ends[steps + lead] = left;
      if (lead === a.length - b.length && left >= a.length) return wayBack(reached, steps, a.length, lead);
    }
    reached.push(ends);
  }
  return [];
}

/** The better of the two steps that lead there, with the lead before it. */
function stepFrom(reached: readonly Int32Array[], steps: number, lead: number) {
  const last = steps - 1;
  if (last < 0) return { left: 0, lead };
  const added = lead < last ? reached[last]![last + lead + 1]! : -1;
  const removed = lead > -last ? reached[last]![last + lead - 1]! + 1 : -1;
  return removed > added ? { left: removed, lead: lead - 1 } : { left: added, lead: lead + 1 };
}

function wayBack(reached: readonly Int32Array[], allSteps: number, end: number, endLead: number) {
  const common: Pair[] = [];
  let [left, lead] = [end, endLead];
  for (let steps = allSteps; steps >= 0; steps--) {
    const from = stepFrom(reached, steps, lead);
    while (left > from.left) common.push([--left, left - lead]);
    left = from.lead < lead ? from.left - 1 : from.left;
    lead = from.lead;
  }
  return common.reverse();
}
