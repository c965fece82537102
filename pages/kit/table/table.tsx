import clsx from "clsx";
import {
  type KeyboardEvent,
  type MouseEvent,
  type ReactNode,
  type Ref,
  useCallback,
  useId,
  useImperativeHandle,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from "react";
import { cell } from "#/base/cell";
import type { ReactiveMap } from "#/base/reactive-map";
import type { ListSource } from "../long-list/list-status";
import { LongList, type LongListHandle } from "../long-list/long-list";
import type { Row } from "../long-list/row-heights";
import { useValue } from "../use-value";
import { type ChoosingKeys, chooseRow, rowAfterKey } from "./choose-row";
import type { Column } from "./column";
import { RowSorter, type TableSort } from "./sort-rows";
import { TableHead } from "./table-head";
import { TableRow } from "./table-row";
import styles from "./table.module.css";

interface TableProps<Item extends Row> {
  readonly label: string;
  readonly rows: readonly Item[];
  /** Must stay the same list, as must `isDisabled`: rows that are the same aren't drawn again. */
  readonly columns: readonly Column<Item>[];
  readonly sort: TableSort | undefined;
  /** How the rows stand as long as nobody sorts them. */
  readonly order?: TableSort;
  readonly onSort: (sort: TableSort | undefined) => void;
  /** The chosen rows by their keys, in the order of choosing. */
  readonly chosen: ReactiveMap<string, Item>;
  /** One can choose one row at most. */
  readonly isSingle?: boolean;
  /** Such a row can't be chosen. */
  readonly isDisabled?: (row: Item) => boolean;
  /** Hears of a double click and of Enter. */
  readonly onOpen?: (row: Item) => void;
  readonly source?: ListSource;
  /** Says why there are no rows, and what one can do. */
  readonly empty?: ReactNode;
  readonly className?: string;
  readonly ref?: Ref<LongListHandle>;
}

const rowHeight = 32;

/** A long list in columns, in which one chooses rows with mouse and keys as in a file manager. */
export function Table<Item extends Row>(props: TableProps<Item>) {
  const { label, rows, columns, sort, order, onSort, chosen, isSingle = false, isDisabled, onOpen } = props;
  const list = useRef<LongListHandle>(null);
  useImperativeHandle(props.ref, () => list.current!, []);
  const [sorter] = useState(() => new RowSorter<Item>());
  const sorted = sort ?? order;
  const shown = useMemo(() => sorter.sort(rows, columns, sorted), [sorter, rows, columns, sorted]);
  const choosable = useMemo(
    () => new Map(shown.filter((row) => !isDisabled?.(row)).map((row) => [row.key, row])),
    [shown, isDisabled],
  );
  const id = useId();
  /** Where the keys are. */
  const [active$] = useState(() => cell<string | undefined>(undefined));
  const active = useValue(active$);
  const anchor = useRef<string>(undefined);

  // In another order one begins at the top again.
  useLayoutEffect(() => {
    list.current!.window.scrollTop = 0;
  }, [sort]);

  function choose(key: string, keys: ChoosingKeys): void {
    active$.set(key);
    const former = { chosen: [...chosen.keys()], anchor: anchor.current };
    const next = isSingle
      ? chooseRow([], { chosen: former.chosen.filter((each) => each === key) }, key, keys)
      : chooseRow([...choosable.keys()], former, key, keys);
    anchor.current = next.anchor;
    chooseAll(next.chosen);
  }
  function chooseAll(keys: Iterable<string>): void {
    chosen.replace(Array.from(keys, (key) => [key, choosable.get(key) ?? chosen.peek(key)!]));
  }

  /** The row on which something happened, unless it belongs to a button or a field in it. */
  function rowOf({ target }: MouseEvent): Item | undefined {
    const element = target as Element;
    if (element.closest("button, a, input, textarea")) return undefined;
    return choosable.get(element.closest<HTMLElement>("[data-key]")?.dataset["key"] ?? "");
  }
  function chooseClicked(event: MouseEvent): void {
    const row = rowOf(event);
    if (row) choose(row.key, choosingKeysOf(event));
  }
  /** A menu is for what is chosen: it doesn't open on a row that can't be. */
  function choosePointed(event: MouseEvent): void {
    if ((event.target as Element).closest("[role=row][aria-disabled=true]")) return event.stopPropagation();
    const row = rowOf(event);
    if (row && !chosen.has(row.key)) choose(row.key, { range: false, toggle: false });
  }

  function obeyKey(event: KeyboardEvent<HTMLElement>): void {
    // Keys in a field of a row are meant for the field.
    if (event.target !== event.currentTarget || event.altKey) return;
    const { key, currentTarget } = event;
    const keys = choosingKeysOf(event);
    const page = Math.max(1, Math.floor(currentTarget.clientHeight / rowHeight) - 2);
    const next = rowAfterKey([...choosable.keys()], active, key, page);
    const row = active === undefined ? undefined : choosable.get(active);
    if (next !== undefined) {
      if (keys.toggle && !keys.range) active$.set(next);
      else choose(next, keys);
      list.current!.showRow(next);
    } else if (key === " " && row) choose(row.key, { range: keys.range, toggle: true });
    else if (key === "Enter" && row && !event.repeat) onOpen?.(row);
    else if (key.toLowerCase() === "a" && keys.toggle && !isSingle) chooseAll(choosable.keys());
    else return;
    event.preventDefault();
  }

  const drawRow = useCallback(
    (row: Item) => (
      <TableRow
        id={rowId(id, row.key)}
        row={row}
        columns={columns}
        chosen={chosen}
        active$={active$}
        isDisabled={isDisabled?.(row) ?? false}
      />
    ),
    [id, columns, chosen, active$, isDisabled],
  );
  return (
    <LongList
      ref={list}
      role="grid"
      aria-label={label}
      aria-multiselectable={!isSingle}
      aria-activedescendant={active === undefined || !choosable.has(active) ? undefined : rowId(id, active)}
      className={clsx(styles.table, props.className)}
      rows={shown}
      drawRow={drawRow}
      heightGuess={rowHeight}
      {...(props.source && { source: props.source })}
      empty={props.empty}
      onClick={chooseClicked}
      onContextMenu={choosePointed}
      onDoubleClick={(event) => {
        const row = rowOf(event);
        if (row) onOpen?.(row);
      }}
      onKeyDown={obeyKey}
      header={<TableHead columns={columns} sort={sort} onSort={onSort} />}
    />
  );
}

function choosingKeysOf(event: MouseEvent | KeyboardEvent): ChoosingKeys {
  return { range: event.shiftKey, toggle: event.ctrlKey || event.metaKey };
}

/** Ids contain no spaces, as keys may. */
function rowId(table: string, key: string): string {
  return `${table}-${encodeURIComponent(key)}`;
}
