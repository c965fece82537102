import { answeredLength } from "#/base/answers";

const pageSize = 100;
/** Each page begins with the last items of the one before. Without, whoever deletes some meanwhile would hide others. */
const overlap = 5;
/** Of a list that is longer, several pages come at once: one after the other, they would take long. */
const pagesOneByOne = 3;
const pagesAtOnce = 4;

/**
 * What is new on each page of a list, as it comes. Ends when a page brings nothing new, so that a service which repeats
 * itself can't hold us.
 */
export async function* listPaged<Item>(
  fetchPage: (page: { readonly limit: number; readonly skip: number }) => Promise<readonly Item[]>,
  keyOf: (item: Item) => string,
): AsyncGenerator<readonly Item[]> {
  const known = new Set<string>();
  for (let asked = 0; ;) {
    const count = asked < pagesOneByOne ? 1 : pagesAtOnce;
    const skips = Array.from({ length: count }, (_, index) => (asked + index) * (pageSize - overlap));
    const pages = await Promise.all(skips.map((skip) => fetchPage({ limit: pageSize, skip })));
    const found = pages.flat().filter((item) => !known.has(keyOf(item)) && known.add(keyOf(item)));
    yield found;
    if (pages.some((page) => answeredLength(page) < pageSize) || found.length === 0) return;
    asked += count;
  }
}

/** All items of such a list. */
export async function listAllPaged<Item>(...list: Parameters<typeof listPaged<Item>>): Promise<Item[]> {
  const items: Item[] = [];
  for await (const page of listPaged(...list)) items.push(...page);
  return items;
}
