import { type FocusEvent, type KeyboardEvent, useState } from "react";
import { rowAfterKey } from "#/pages/kit/table/choose-row";

const rowsAPage = 10;

/**
 * Makes one stop for the Tab key of a list, each row of which is an element in it. Up and down lead to other rows, left and
 * right to what else stands in one. The stop is where the keyboard was last, and at first the row that is open.
 */
export function useTabStop(rows: readonly string[], openRow: string | undefined) {
  const [last, setLast] = useState<{ readonly row: string; readonly place: number }>();
  const { row = openRow ?? rows[0], place = 0 } = last ?? {};
  const stop = row && rows.includes(row) ? row : rows[Math.min(place, rows.length - 1)]; // it may be gone

  function follow({ target, currentTarget }: FocusEvent<HTMLElement>): void {
    const now = [...currentTarget.children].findIndex((element) => element.contains(target));
    if (rows[now] !== undefined) setLast({ row: rows[now], place: now });
  }
  function goByKey(event: KeyboardEvent<HTMLElement>): void {
    const { key, target, currentTarget, ctrlKey, altKey, metaKey, shiftKey } = event;
    if (ctrlKey || altKey || metaKey || shiftKey) return;
    const elements = [...currentTarget.children];
    const controlsOf = (element: Element | undefined) => [...(element?.querySelectorAll("button") ?? [])];
    const inRow = controlsOf(elements.find((element) => element.contains(target as Element)));
    const step = { ArrowLeft: -1, ArrowRight: 1 }[key];
    const nextRow = rowAfterKey(rows, stop, key, rowsAPage);
    const next = step
      ? inRow[inRow.indexOf(target as HTMLButtonElement) + step]
      : nextRow !== undefined && controlsOf(elements[rows.indexOf(nextRow)])[0];
    if (!next) return;
    event.preventDefault();
    next.focus();
  }
  return { stop, onFocus: follow, onKeyDown: goByKey };
}
