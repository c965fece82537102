/** So many conversations are listed at first, and so many more each time the user asks for more. */
export const conversationsShownAtOnce = 120;

interface ShownConversations {
  readonly ids: readonly string[];
  readonly hasMore: boolean;
}

/** The first conversations of a long list, and the open one wherever it stands. */
export function shownConversations(
  ids: readonly string[],
  limit: number,
  openId: string | undefined,
): ShownConversations {
  const first = ids.slice(0, limit);
  const isBeyond = openId !== undefined && !first.includes(openId) && ids.includes(openId);
  return { ids: isBeyond ? [...first, openId] : first, hasMore: limit < ids.length };
}
