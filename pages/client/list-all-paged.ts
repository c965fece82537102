import { answeredLength } from "#/base/answers";

const pageSize = 100;
/** Of a list that is longer, several pages come at once: one after the other, they would take long. */
const pagesOneByOne = 3;
const pagesAtOnce = 4;

/** All items of a paged list. Ends when a page brings nothing new, so that a service which repeats itself can't hold us. */
export async function listAllPaged<Item>(
  fetchPage: (page: { readonly limit: number; readonly skip: number }) => Promise<readonly Item[]>,
  keyOf: (item: Item) => string,
): Promise<Item[]> {
  const found = new Map<string, Item>();
  for (let asked = 0; ;) {
    const count = asked < pagesOneByOne ? 1 : pagesAtOnce;
    const skips = Array.from({ length: count }, (_, index) => (asked + index) * pageSize);
    const pages = await Promise.all(skips.map((skip) => fetchPage({ limit: pageSize, skip })));
    const known = found.size;
    for (const item of pages.flat()) if (!found.has(keyOf(item))) found.set(keyOf(item), item);
    if (pages.some((page) => answeredLength(page) < pageSize) || found.size === known)
      return [...found.values()];
    asked += count;
  }
}
