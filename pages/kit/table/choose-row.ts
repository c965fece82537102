/** Which rows of a table are chosen. */
export interface RowChoice {
  /** In the order in which they were chosen. */
  readonly chosen: readonly string[];
  /** Where a range begins. */
  readonly anchor?: string | undefined;
}

/** What is held while a row is clicked, or a key moves to it. */
export interface ChoosingKeys {
  /** Shift: all from the anchor on. */
  readonly range: boolean;
  /** Control, or the command key: this one more, or less. */
  readonly toggle: boolean;
}

/** What a click on a row leaves chosen. `rows` are those that can be chosen, as they stand on the screen. */
export function chooseRow(
  rows: readonly string[],
  { chosen, anchor }: RowChoice,
  row: string,
  { range, toggle }: ChoosingKeys,
): RowChoice {
  const isChosen = chosen.includes(row);
  const from = range && anchor !== undefined ? rows.indexOf(anchor) : -1;
  if (from >= 0) {
    const to = rows.indexOf(row);
    const between = rows.slice(Math.min(from, to), Math.max(from, to) + 1);
    // A range that becomes shorter leaves out what lies behind the row.
    return { chosen: isChosen ? between : [...new Set([...chosen, ...between])], anchor };
  }
  if (toggle && isChosen) {
    const left = chosen.filter((each) => each !== row);
    return { chosen: left, anchor: left[0] };
  }
  return { chosen: toggle ? [...chosen, row] : [row], anchor: row };
}

/** The row to which a key leads, if it leads to one. `page` is how many rows one sees at once. */
export function rowAfterKey(
  rows: readonly string[],
  active: string | undefined,
  key: string,
  page: number,
): string | undefined {
  const place = active === undefined ? -1 : rows.indexOf(active);
  const steps: Readonly<Record<string, number>> = {
    ArrowDown: place + 1,
    ArrowUp: place < 0 ? rows.length - 1 : place - 1,
    PageDown: place + page,
    PageUp: place - page,
    Home: 0,
    End: rows.length - 1,
  };
  const next = Object.hasOwn(steps, key) ? steps[key] : undefined;
  return next === undefined ? undefined : rows[Math.max(0, Math.min(rows.length - 1, next))];
}
