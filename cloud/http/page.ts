/** A page of records, and the cursor of the next one: the number of records before it. The last page has none. */
export function cutPage<T>(records: readonly T[], cursor: string | null, size: number) {
  const end = Number(cursor ?? 0) + size;
  return {
    data: records.slice(Number(cursor ?? 0), end),
    next: end < records.length ? String(end) : undefined,
  };
}
