const collator = new Intl.Collator(undefined, { numeric: true });

/** The order of names: first the preferred ones in their own order, then the rest, with item2 before item10. */
export function comparePreferred(a: string, b: string, preferred: readonly string[] = []): number {
  const placeOf = (name: string) => (preferred.includes(name) ? preferred.indexOf(name) : preferred.length);
  return placeOf(a) - placeOf(b) || collator.compare(a, b) || a.localeCompare(b);
}
