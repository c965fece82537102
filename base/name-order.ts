import { firstByKey } from "./first-by-key";

const collator = new Intl.Collator(undefined, { numeric: true });

/** The order of names: first the preferred ones in their own order, then the rest, with item2 before item10. */
export function nameOrder(preferred: readonly string[] = []): (a: string, b: string) => number {
  // To look through the list for each pair would take long: it may be as long as that of the names.
  const places = firstByKey(preferred.keys(), (index) => preferred[index]);
  const placeOf = (name: string) => places.get(name) ?? preferred.length;
  return (a, b) => placeOf(a) - placeOf(b) || collator.compare(a, b) || a.localeCompare(b);
}
