import { firstByKey } from "./first-by-key";

const collator = new Intl.Collator(undefined, { numeric: true });
/** So much of a name tells it from nearly all others. To compare thousands of accents on one letter takes minutes. */
const longest = 100;

/** The order in which people look for names: item2 before item10, and capitals among small letters. */
export function compareNames(a: string, b: string): number {
  return collator.compare(a.slice(0, longest), b.slice(0, longest)) || Number(a > b) - Number(a < b);
}

/** The order of names: first the preferred ones in their own order, then the rest. */
export function nameOrder(preferred: readonly string[] = []): (a: string, b: string) => number {
  // To look through the list for each pair would take long: it may be as long as that of the names.
  const places = firstByKey(preferred.keys(), (index) => preferred[index]);
  const placeOf = (name: string) => places.get(name) ?? preferred.length;
  return (a, b) => placeOf(a) - placeOf(b) || compareNames(a, b);
}
