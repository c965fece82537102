/**
 * The items of all pages. `fetchPage` gets the token that the page before named, and nothing at first. Ends when a token
 * comes again, so that a service which repeats itself can't hold us.
 */
export async function fetchAllPages<Item, Token = string>(
  fetchPage: (token?: Token) => Promise<{ readonly items: readonly Item[]; readonly next?: Token }>,
): Promise<Item[]> {
  const items: Item[] = [];
  const asked = new Set<Token>();
  for (let token: Token | undefined; ;) {
    const page = await fetchPage(token);
    items.push(...page.items);
    token = page.next;
    if (!token || asked.has(token)) return items;
    asked.add(token);
  }
}
