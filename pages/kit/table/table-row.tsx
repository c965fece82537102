import { useMemo } from "react";
import { derive, type Readable } from "#/base/cell";
import type { ReactiveMap } from "#/base/reactive-map";
import type { Row } from "../long-list/row-heights";
import { useValue } from "../use-value";
import { type Column, columnsStyle } from "./column";
import styles from "./table.module.css";

interface TableRowProps<Item extends Row> {
  readonly id: string;
  readonly row: Item;
  readonly columns: readonly Column<Item>[];
  readonly chosen: ReactiveMap<string, Item>;
  /** The key of the row where the keys are. */
  readonly active$: Readable<string | undefined>;
  readonly isDisabled: boolean;
}

/** One row of a table. It follows by itself whether it is chosen, so that the others needn't be drawn again. */
export function TableRow<Item extends Row>(props: TableRowProps<Item>) {
  const { id, row, columns, chosen, active$, isDisabled } = props;
  const { key } = row;
  const isChosen = useValue(useMemo(() => derive(() => chosen.has(key)), [chosen, key]));
  const isActive = useValue(useMemo(() => derive(() => active$.value === key), [active$, key]));
  return (
    <div
      id={id}
      role="row"
      className={styles.row}
      style={columnsStyle(columns)}
      aria-selected={isChosen}
      aria-disabled={isDisabled || undefined}
      data-active={isActive || undefined}
    >
      {columns.map((column) => (
        <div
          key={column.key}
          role="gridcell"
          className={styles.cell}
          data-secondary={column.isSecondary || undefined}
        >
          {column.draw(row)}
        </div>
      ))}
    </div>
  );
}
