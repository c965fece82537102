/** The base itself when no name begins with it, else the base with the next free number: flow, flow2, flow3. */
export function nextFreeName(base: string, names: Iterable<string>): string {
  let highest = 0;
  for (const name of names) {
    if (!name.startsWith(base)) continue;
    const count = name === base ? 1 : Number.parseInt(name.slice(base.length), 10);
    if (Number.isSafeInteger(count)) highest = Math.max(highest, count);
  }
  return highest === 0 ? base : `${base}${highest + 1}`;
}
