import clsx from "clsx";
import {
  memo,
  type MouseEvent,
  type ReactNode,
  type Ref,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from "react";
import { flushSync } from "react-dom";
import styles from "./long-list.module.css";
import { type Row, RowHeights, type RowRange } from "./row-heights";

interface LongListProps<Item extends Row> {
  readonly label: string;
  readonly rows: readonly Item[];
  /** Must stay the same function: a row that is the same isn't drawn again. */
  readonly drawRow: (row: Item) => ReactNode;
  /** Hears how far the window is from the end, in pixels. */
  readonly onScroll?: (distance: number) => void;
  readonly className?: string;
  /** Stands behind the last row. */
  readonly children?: ReactNode;
  readonly ref?: Ref<LongListHandle>;
}

export interface LongListHandle {
  /** Moves by so many heights of the window, towards the end when it is above 0. */
  readonly scrollByPages: (pages: number) => void;
  readonly jumpToEnd: () => void;
  readonly glideToEnd: () => void;
}

/** So far beyond the window rows are drawn, in pixels, to be there when it comes. */
const drawnAhead = 1600;
/** Selected rows are drawn wherever they are, for the selection to last, but not the whole of a long conversation. */
const mostSelected = 200;
/** A longer way is cut short: nobody reads what flies past. */
const longestGlide = 3000;

/**
 * A list that begins at its end and draws only the rows near its window. The browser itself keeps the place, since all is
 * measured from the end: it stays there while the reader is there, and else at the row that is being read, whatever comes,
 * grows or goes around it.
 */
export function LongList<Item extends Row>(props: LongListProps<Item>) {
  const { label, rows, drawRow, onScroll, className, children, ref } = props;
  const windowElement = useRef<HTMLDivElement>(null);
  const rowsElement = useRef<HTMLDivElement>(null);
  const [heights] = useState(() => new RowHeights(160));
  const [drawn, setDrawn] = useState(() => heights.between(rows, 0, innerHeight));
  const [ahead, setAhead] = useState(0);

  function update(): void {
    const { scrollTop, clientHeight } = windowElement.current!;
    const elements = [...rowsElement.current!.children] as HTMLElement[];
    for (const element of elements) {
      heights.set(element.dataset["key"]!, element.getBoundingClientRect().height);
    }
    const near = heights.between(rows, -scrollTop - ahead, -scrollTop + clientHeight + ahead);
    const next = withSelection(near, drawn, elements);
    if (next.from !== drawn.from || next.to !== drawn.to) setDrawn(next);
  }
  useLayoutEffect(update);

  const latestUpdate = useRef(update);
  useLayoutEffect(() => {
    latestUpdate.current = update;
  });
  useEffect(() => {
    const observer = new ResizeObserver(() => latestUpdate.current());
    observer.observe(windowElement.current!);
    observer.observe(rowsElement.current!);
    // What one doesn't see yet has time until one sees the rest.
    const idle = requestIdleCallback(() => setAhead(drawnAhead));
    return () => {
      observer.disconnect();
      cancelIdleCallback(idle);
    };
  }, []);

  useImperativeHandle(ref, () => {
    const element = windowElement.current!;
    return {
      scrollByPages: (pages) => element.scrollBy({ top: pages * element.clientHeight }),
      jumpToEnd: () => element.scrollTo({ top: 0 }),
      glideToEnd: () => {
        element.scrollTop = Math.max(element.scrollTop, -longestGlide);
        element.scrollTo({ top: 0, behavior: "smooth" });
      },
    };
  }, []);

  /** What unfolds at the end of the list would push its own head away. */
  function holdUnfolding({ target, currentTarget: element }: MouseEvent<HTMLElement>): void {
    const head = (target as Element).closest('[aria-expanded="false"]');
    if (!head || element.scrollTop < 0) return;
    const { top } = head.getBoundingClientRect();
    requestAnimationFrame(() => element.scrollBy({ top: head.getBoundingClientRect().top - top }));
  }

  const from = Math.min(drawn.from, rows.length);
  const to = Math.min(drawn.to, rows.length);
  return (
    <div
      ref={windowElement}
      role="region"
      aria-label={label}
      tabIndex={0}
      className={clsx(styles.window, className)}
      onClick={holdUnfolding}
      onScroll={({ currentTarget }) => {
        // Before the window shows itself at its new place.
        flushSync(update);
        onScroll?.(-currentTarget.scrollTop);
      }}
    >
      <div className={styles.rows}>
        <div style={{ height: heights.sum(rows, { from: to, to: rows.length }) }} />
        <div ref={rowsElement}>
          {rows.slice(rows.length - to, rows.length - from).map((row) => (
            <DrawnRow key={row.key} row={row} drawRow={drawRow as (row: Row) => ReactNode} />
          ))}
        </div>
        <div style={{ height: heights.sum(rows, { from: 0, to: from }) }} />
        {children}
      </div>
    </div>
  );
}

interface DrawnRowProps {
  readonly row: Row;
  readonly drawRow: (row: Row) => ReactNode;
}

const DrawnRow = memo(function DrawnRow({ row, drawRow }: DrawnRowProps) {
  return (
    <div className={styles.row} data-key={row.key}>
      {drawRow(row)}
    </div>
  );
});

/** The rows of a range, and those drawn ones that the user has selected, with what lies between. */
function withSelection(range: RowRange, drawn: RowRange, elements: readonly HTMLElement[]): RowRange {
  const { anchorNode, focusNode, isCollapsed } = getSelection() ?? { isCollapsed: true };
  if (isCollapsed) return range;
  const places = [anchorNode, focusNode].flatMap((node) => {
    const index = elements.findIndex((element) => element.contains(node));
    return index < 0 ? [] : drawn.to - 1 - index;
  });
  const from = Math.min(range.from, ...places);
  const to = Math.max(range.to, ...places.map((place) => place + 1));
  return to - from <= mostSelected ? { from, to } : range;
}
