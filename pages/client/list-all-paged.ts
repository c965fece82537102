const pageSize = 100;

/** All items of a paged list. Ends when a page brings nothing new, so that a service which repeats itself can't hold us. */
export async function listAllPaged<Item>(
  fetchPage: (page: { readonly limit: number; readonly skip: number }) => Promise<readonly Item[]>,
  keyOf: (item: Item) => string,
): Promise<Item[]> {
  const found = new Map<string, Item>();
  for (let skip = 0; ;) {
    const page = await fetchPage({ limit: pageSize, skip });
    const known = found.size;
    for (const item of page) if (!found.has(keyOf(item))) found.set(keyOf(item), item);
    if (page.length < pageSize || found.size === known) return [...found.values()];
    skip += page.length;
  }
}
