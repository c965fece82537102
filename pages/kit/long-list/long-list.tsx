import clsx from "clsx";
import {
  type ComponentProps,
  type CSSProperties,
  type KeyboardEvent,
  memo,
  type ReactNode,
  type Ref,
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useMemo,
} from "react";
import { flushSync } from "react-dom";
import { type ListSource, ListStatus } from "./list-status";
import type { ListStart, Row } from "./row-heights";
import { useDrawnRows } from "./use-drawn-rows";
import styles from "./long-list.module.css";

interface LongListProps<Item extends Row> extends Omit<ComponentProps<"div">, "ref" | "onScroll"> {
  readonly rows: readonly Item[];
  /** Must stay the same function: a row that is the same isn't drawn again. */
  readonly drawRow: (row: Item) => ReactNode;
  /** How high a row probably is, in pixels. */
  readonly heightGuess: number;
  /** What grows at its end, as a conversation does, starts at the bottom. */
  readonly start?: ListStart;
  /** Up to so many rows are all drawn, and not only those near the window: the browser finds and selects what is drawn. */
  readonly wholeUpTo?: number;
  /** Hears how far the window is from the start, in pixels. */
  readonly onScroll?: (distance: number) => void;
  /** Where further rows come from when the reader nears the last one. The list shows how it goes. */
  readonly source?: ListSource;
  /** Says why there are no rows, and what one can do. */
  readonly empty?: ReactNode;
  /** Stands above the first row. */
  readonly header?: ReactNode;
  /** Stands below the last row. */
  readonly children?: ReactNode;
  readonly ref?: Ref<LongListHandle>;
}

export interface LongListHandle {
  /** The element through which one sees the list. */
  readonly window: HTMLDivElement;
  /** Brings a row into the window, wherever it is. */
  readonly showRow: (key: string) => void;
}

/**
 * A list that draws only the rows near its window. The browser itself keeps the place, since all is measured from where
 * the list starts: it stays there while the reader is there, and else at the row that is being read, whatever comes, grows
 * or goes around it.
 */
export function LongList<Item extends Row>({
  rows,
  drawRow,
  heightGuess,
  start = "top",
  wholeUpTo = 0,
  onScroll,
  source,
  empty,
  header,
  children,
  ref,
  className,
  onKeyDown,
  ...element
}: LongListProps<Item>) {
  const drawnRows = useDrawnRows(rows, { start, heightGuess, wholeUpTo });
  const { window, container, drawn, heightAbove, heightBelow, isLastDrawn, update } = drawnRows;

  const showRow = useEffectEvent((key: string) => {
    const distance = drawnRows.distanceOf(key);
    if (distance === undefined) return;
    const find = () =>
      [...container.current!.children].find((each) => (each as HTMLElement).dataset["key"] === key);
    if (!find()) {
      window.current!.scrollTo({ top: start === "top" ? distance : -distance });
      flushSync(update);
    }
    find()?.scrollIntoView({ block: "nearest" });
  });
  useImperativeHandle(ref, () => ({ window: window.current!, showRow: (key) => showRow(key) }), [window]);

  // Not only after scrolling: the first rows may leave room for more.
  useEffect(() => {
    const state = source?.state;
    if (isLastDrawn && state?.kind === "ready" && state.hasMore && state.error === undefined)
      source!.loadMore();
  });

  /** Left to itself the browser glides, and stops short when the rows on its way turn out higher than they seemed. */
  function goByKey(event: KeyboardEvent<HTMLDivElement>): void {
    onKeyDown?.(event);
    const { key, target, currentTarget: element, defaultPrevented } = event;
    if (defaultPrevented || target !== element) return;
    const pages = { PageUp: -0.9, PageDown: 0.9 }[key];
    if (pages !== undefined) element.scrollBy({ top: pages * element.clientHeight });
    else if (key === (start === "top" ? "Home" : "End")) element.scrollTo({ top: 0 });
    else if (key === "Home" || key === "End") goToOtherEnd(element);
    else return;
    event.preventDefault();
  }

  /** It lies further away with each row there that is drawn for the first time. */
  function goToOtherEnd(element: HTMLElement): void {
    for (let height = 0; height !== element.scrollHeight;) {
      height = element.scrollHeight;
      element.scrollTop = start === "top" ? height : -height;
      flushSync(update);
    }
  }

  const status = source && (
    <ListStatus source={source} isEmpty={rows.length === 0}>
      {empty}
    </ListStatus>
  );
  return (
    <div
      ref={window}
      tabIndex={0}
      {...element}
      className={clsx(styles.window, className)}
      data-start={start}
      aria-busy={source?.state.kind.startsWith("loading") || undefined}
      onKeyDown={goByKey}
      onScroll={({ currentTarget }) => {
        // Before the window shows itself at its new place.
        flushSync(update);
        onScroll?.(Math.abs(currentTarget.scrollTop));
      }}
    >
      <div className={styles.content}>
        {header}
        <div style={{ height: heightAbove }} />
        <div ref={container}>
          {drawn.map((row) => (
            <DrawnRow
              key={row.key}
              row={row}
              drawRow={drawRow as DrawnRowProps["drawRow"]}
              farHeight={drawnRows.heightOfFar(row)}
            />
          ))}
        </div>
        <div style={{ height: heightBelow }} />
        {element.role === "grid" && rows.length === 0 ? (
          <div role="row">
            <div role="gridcell">{status}</div>
          </div>
        ) : (
          status
        )}
        {children}
      </div>
    </div>
  );
}

interface DrawnRowProps {
  readonly row: Row;
  readonly drawRow: (row: Row) => ReactNode;
  /** How high it is while it is far from the window. */
  readonly farHeight: number | undefined;
}

const DrawnRow = memo(function DrawnRow({ row, drawRow, farHeight }: DrawnRowProps) {
  const content = useMemo(() => drawRow(row), [row, drawRow]);
  const style: CSSProperties | undefined =
    farHeight === undefined ? undefined : { contentVisibility: "auto", containIntrinsicHeight: farHeight };
  return (
    <div className={styles.row} data-key={row.key} style={style}>
      {content}
    </div>
  );
});
