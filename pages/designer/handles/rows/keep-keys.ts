/** Gives each name a key that no other has had. One that has just taken the place of another gets its key. */
export function keepKeys(
  keys: ReadonlyMap<string, number>,
  names: readonly string[],
): ReadonlyMap<string, number> {
  const present = new Set(names);
  const gone = [...keys.keys()].filter((name) => !present.has(name));
  const come = names.filter((name) => !keys.has(name));
  const isRenamed = gone.length === 1 && come.length === 1;
  let last = 0;
  for (const key of keys.values()) last = Math.max(last, key); // there may be more than a call takes
  return new Map(names.map((name) => [name, keys.get(name) ?? (isRenamed ? keys.get(gone[0]!)! : ++last)]));
}
