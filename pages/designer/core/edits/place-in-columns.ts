import type { Dimensions, XYPosition } from "../geometry";

interface Link {
  readonly source: string;
  readonly target: string;
}

const gap = { x: 100, y: 50 };

/** How many steps each node is away from the first ones. Links that lead back don't count. */
export function ranksOf(ids: readonly string[], links: readonly Link[]): ReadonlyMap<string, number> {
  const targets = new Map(ids.map((id) => [id, [] as string[]]));
  const open = new Map(ids.map((id) => [id, 0]));
  for (const { source, target } of links) {
    if (source === target || !targets.has(source) || !open.has(target)) continue;
    targets.get(source)!.push(target);
    open.set(target, open.get(target)! + 1);
  }
  const ranks = new Map<string, number>();
  const done = new Set<string>();
  const firsts = ids.filter((id) => open.get(id) === 0);
  // After those without a source, whatever lies in a circle begins with its first node.
  for (const first of [...firsts, ...ids]) {
    for (const queue = [first]; queue.length > 0;) {
      const id = queue.pop()!;
      if (done.has(id)) continue;
      done.add(id);
      const next = (ranks.get(id) ?? 0) + 1;
      if (next === 1) ranks.set(id, 0);
      for (const target of targets.get(id)!) {
        if (done.has(target)) continue;
        ranks.set(target, Math.max(ranks.get(target) ?? 0, next));
        open.set(target, open.get(target)! - 1);
        if (open.get(target) === 0) queue.push(target);
      }
    }
  }
  return ranks;
}

/** Puts nodes of one rank below each other, in their order. It takes next to no time, however many there are. */
export function placeInColumns(
  sizes: ReadonlyMap<string, Dimensions>,
  ranks: ReadonlyMap<string, number>,
): ReadonlyMap<string, XYPosition> {
  const widths: number[] = [];
  for (const [id, { width }] of sizes) widths[ranks.get(id)!] = Math.max(widths[ranks.get(id)!] ?? 0, width);
  const starts = [0];
  for (const width of widths) starts.push(starts.at(-1)! + (width ?? 0) + gap.x);
  const bottoms: number[] = [];
  return new Map(
    Array.from(sizes, ([id, { height }]) => {
      const rank = ranks.get(id)!;
      const y = bottoms[rank] ?? 0;
      bottoms[rank] = y + height + gap.y;
      return [id, { x: starts[rank]!, y }];
    }),
  );
}
