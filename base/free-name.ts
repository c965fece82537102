/** The base itself when no name begins with it, else the base with the next free number: flow, flow2, flow3. */
export function nextFreeName(base: string, names: Iterable<string>): string {
  let highest = 0;
  for (const name of names) highest = Math.max(highest, numberIn(name, base));
  return withNextNumber(base, highest);
}

/** The name with a further number that is free: "sum#1" becomes "sum#2", "tea" becomes "tea2", "a#1.py" becomes "a#2.py". */
export function nextName(name: string, isTaken: (name: string) => boolean): string {
  const { 1: digits, 2: extension = "", index } = /(\d{0,15})(\.\w+)?$/.exec(name)!;
  const withNumber = (number: number) => `${name.slice(0, index)}${number}${extension}`;
  return withNumber(nextNumber(Number(digits || 1), (number) => isTaken(withNumber(number))));
}

/** A free number after this one. Copies of thousands get theirs one after the other: not each of them tries all before its own. */
export function nextNumber(first: number, isTaken: (number: number) => boolean): number {
  let [taken, free] = [first, first + 1];
  while (isTaken(free)) [taken, free] = [free, 2 * free - first];
  while (free - taken > 1) {
    const middle = Math.floor((taken + free) / 2);
    if (isTaken(middle)) taken = middle;
    else free = middle;
  }
  return free;
}

/** Keeps names apart that come one after the other: one that is taken gets the next free one with the base. */
export function nameKeeper(base: string): (wanted: string) => string {
  const taken = new Set<string>();
  let highest = 0;
  return (wanted) => {
    const name = taken.has(wanted) ? withNextNumber(base, highest) : wanted;
    taken.add(name);
    highest = Math.max(highest, numberIn(name, base));
    return name;
  };
}

function numberIn(name: string, base: string): number {
  if (!name.startsWith(base)) return 0;
  const number = name === base ? 1 : Number.parseInt(name.slice(base.length), 10);
  return Number.isSafeInteger(number) ? number : 0;
}

function withNextNumber(base: string, highest: number): string {
  return highest === 0 ? base : `${base}${highest + 1}`;
}
