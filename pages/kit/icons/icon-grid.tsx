/*
 * Shows a set's icons, or those a search has found, as titles and rows of buttons in a long list.
 * `iconGridRows` makes the rows and the list calls `drawRow` for them. Clicks and arrow keys are
 * handled once, on the list, so a button needs no handler and carries its icon's name as its
 * value.
 */
import { type KeyboardEvent, useCallback, useMemo } from "react";
import { LongList } from "../long-list/long-list";
import type { IconSet } from "./icon-library";
import { iconGridRows, type IconRow, iconsPerRow } from "./icon-rows";
import { IconifyIcon } from "./iconify-icon";
import styles from "./icon-grid.module.css";

interface IconGridProps {
  readonly collection: string;
  readonly set: IconSet;
  /** What a search has found; everything when absent. */
  readonly found?: readonly string[];
  readonly color: string;
  readonly onChoose: (name: string) => void;
}

const rowHeight = 28;

/** How many icons further an arrow key leads. */
const steps = new Map([
  ["ArrowLeft", -1],
  ["ArrowRight", 1],
  ["ArrowUp", -iconsPerRow],
  ["ArrowDown", iconsPerRow],
]);

/** Thousands of icons, of which only those in sight are drawn. */
export function IconGrid({ collection, set, found, color, onChoose }: IconGridProps) {
  const rows = useMemo(() => iconGridRows(set, found), [set, found]);
  const drawRow = useCallback(
    (row: IconRow) =>
      row.kind === "title" ? (
        <h3 className={styles.title}>{row.title}</h3>
      ) : (
        <div className={styles.row}>
          {row.names.map((name) => (
            <button key={name} type="button" title={name} value={name}>
              <IconifyIcon collection={collection} icon={name} color={color} />
            </button>
          ))}
        </div>
      ),
    [collection, color],
  );
  return (
    <LongList
      className={styles.grid}
      rows={rows}
      drawRow={drawRow}
      heightGuess={rowHeight}
      onClick={({ target }) => {
        // A click may land on the drawing within a button, or on a title or gap, where nothing is
        // chosen.
        const button = (target as Element).closest("button");
        if (button) onChoose(button.value);
      }}
      onKeyDown={moveFocus}
    />
  );
}

function moveFocus(event: KeyboardEvent<HTMLElement>): void {
  const step = steps.get(event.key);
  if (step === undefined) return;
  event.preventDefault();
  const buttons = [...event.currentTarget.querySelectorAll("button")];
  // Beyond either end there is no button and the focus stays. From a target that is no button the
  // index is -1, so the right arrow leads to the first.
  buttons[buttons.indexOf(event.target as HTMLButtonElement) + step]?.focus();
}
