/** The base itself when no name begins with it, else the base with the next free number: flow, flow2, flow3. */
export function nextFreeName(base: string, names: Iterable<string>): string {
  let highest = 0;
  for (const name of names) highest = Math.max(highest, numberOf(name, base));
  return numbered(base, highest);
}

/** Names many things one after the other: each keeps its own name while that is free, and else gets the next free one. */
export function nameGiver(base: string): (wanted: string) => string {
  const taken = new Set<string>();
  let highest = 0;
  return (wanted) => {
    const name = taken.has(wanted) ? numbered(base, highest) : wanted;
    taken.add(name);
    highest = Math.max(highest, numberOf(name, base));
    return name;
  };
}

const numbered = (base: string, highest: number) => (highest === 0 ? base : `${base}${highest + 1}`);

function numberOf(name: string, base: string): number {
  if (!name.startsWith(base)) return 0;
  const count = name === base ? 1 : Number.parseInt(name.slice(base.length), 10);
  return Number.isSafeInteger(count) ? count : 0;
}
