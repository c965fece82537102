/** The items of all pages. `fetchPage` gets the token that the page before named, and nothing at first. */
export async function fetchAllPages<Item, Token = string>(
  fetchPage: (token?: Token) => Promise<{ readonly items: readonly Item[]; readonly next?: Token }>,
): Promise<Item[]> {
  const items: Item[] = [];
  for (let token: Token | undefined; ;) {
    const page = await fetchPage(token);
    items.push(...page.items);
    token = page.next;
    if (!token) return items;
  }
}
