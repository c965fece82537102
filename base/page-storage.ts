/** One of the page's storages; nothing outside a page, and where the user blocks them. */
export function pageStorage(name: "localStorage" | "sessionStorage"): Storage | undefined {
  try {
    return globalThis[name];
  } catch {
    return undefined;
  }
}

/** The names under which a storage keeps something, of those that begin so. */
export const storedKeys = (storage: Storage | undefined, prefix: string): string[] =>
  Array.from({ length: storage?.length ?? 0 }, (_, index) => storage?.key(index) ?? "").filter((key) =>
    key.startsWith(prefix),
  );

/** Takes away all that a storage keeps under names that begin so. */
export function forgetStored(storage: Storage | undefined, prefix: string): void {
  for (const key of storedKeys(storage, prefix)) storage?.removeItem(key);
}
