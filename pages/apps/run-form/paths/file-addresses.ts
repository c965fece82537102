/** The files that a value names: a list, or one alone. */
export function addressesOf(value: unknown): readonly string[] {
  const all = Array.isArray(value) ? (value as readonly unknown[]) : [value];
  return all.filter((address): address is string => typeof address === "string" && address !== "");
}

/** A text alone is a place for what a run makes: in a list, its files would go along. */
export function withAddresses(value: unknown, added: readonly string[]): readonly string[] {
  return [...new Set([...(Array.isArray(value) ? addressesOf(value) : []), ...added])];
}

/** Nothing when it was the last. */
export function withoutAddress(value: unknown, address: string): readonly string[] | undefined {
  const others = addressesOf(value).filter((other) => other !== address);
  return others.length > 0 ? others : undefined;
}
