interface HandleGroups<Row> {
  readonly ungrouped: readonly Row[];
  readonly groups: readonly { readonly group: string; readonly handles: readonly Row[] }[];
  /** Come last, wherever they stand. */
  readonly additional: readonly Row[];
}

/** Puts the entries of a list under its headings, which are texts. */
export function groupHandles<Row extends object>(
  entries: readonly (Row | string)[],
  isAdditional: (row: Row) => boolean,
): HandleGroups<Row> {
  const ungrouped: Row[] = [];
  const groups: { group: string; handles: Row[] }[] = [];
  const additional: Row[] = [];
  for (const entry of entries) {
    if (typeof entry === "string") groups.push({ group: entry, handles: [] });
    else if (isAdditional(entry)) additional.push(entry);
    else (groups.at(-1)?.handles ?? ungrouped).push(entry);
  }
  return { ungrouped, groups, additional };
}
