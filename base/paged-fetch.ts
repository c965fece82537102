interface FetchedPage<Item, Token> {
  readonly items: readonly Item[];
  readonly next?: Token;
}

/**
 * The items of each page, as it comes. `fetchPage` gets the token that the page before named, and nothing at first. Ends
 * when a token comes again, so that a service which repeats itself can't hold us.
 */
export async function* fetchPages<Item, Token = string>(
  fetchPage: (token?: Token) => Promise<FetchedPage<Item, Token>>,
): AsyncGenerator<readonly Item[]> {
  const asked = new Set<Token>();
  for (let token: Token | undefined; ;) {
    const page = await fetchPage(token);
    yield page.items;
    token = page.next;
    if (!token || asked.has(token)) return;
    asked.add(token);
  }
}

/** The same items, once the last page is there. */
export async function fetchAllPages<Item, Token = string>(
  fetchPage: (token?: Token) => Promise<FetchedPage<Item, Token>>,
): Promise<Item[]> {
  const items: Item[] = [];
  for await (const page of fetchPages(fetchPage)) items.push(...page);
  return items;
}
