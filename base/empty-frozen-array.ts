/** One empty list for everybody, where a new one each time would look like a change. */
export const emptyFrozenArray: readonly never[] = Object.freeze([]);
