import clsx from "clsx";
import {
  type KeyboardEvent,
  memo,
  type MouseEvent,
  type ReactNode,
  type Ref,
  useImperativeHandle,
  type WheelEvent,
} from "react";
import { flushSync } from "react-dom";
import styles from "./long-list.module.css";
import type { Row } from "./row-heights";
import { useDrawnRows } from "./use-drawn-rows";

interface LongListProps<Item extends Row> {
  readonly label: string;
  readonly rows: readonly Item[];
  /** Must stay the same function: a row that is the same isn't drawn again. */
  readonly drawRow: (row: Item) => ReactNode;
  /** Hears how far the window is from the end, in pixels. */
  readonly onScroll?: (distance: number) => void;
  readonly className?: string | undefined;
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

/** A longer way is cut short: nobody reads what flies past. */
const longestGlide = 3000;

/**
 * A list that begins at its end and draws only the rows near its window. The browser itself keeps the place, since all is
 * measured from the end: it stays there while the reader is there, and else at the row that is being read, whatever comes,
 * grows or goes around it.
 */
export function LongList<Item extends Row>(props: LongListProps<Item>) {
  const { label, rows, drawRow, onScroll, className, children, ref } = props;
  const { window, container, drawn, heightAbove, heightBelow, update } = useDrawnRows(rows);

  useImperativeHandle(ref, () => {
    const element = window.current!;
    return {
      scrollByPages: (pages) => element.scrollBy({ top: pages * element.clientHeight }),
      jumpToEnd: () => element.scrollTo({ top: 0 }),
      glideToEnd: () => glideToEnd(element),
    };
  }, [window]);

  /** The first rows, once drawn, may be higher than they seemed, so that the beginning lies further up. */
  function goToStart(event: KeyboardEvent<HTMLElement>): void {
    const { key, target, currentTarget: element } = event;
    if (key !== "Home" || target !== element) return;
    event.preventDefault();
    for (let height = 0; height !== element.scrollHeight;) {
      height = element.scrollHeight;
      element.scrollTop = -height;
      flushSync(update);
    }
  }

  return (
    <div
      ref={window}
      role="region"
      aria-label={label}
      tabIndex={0}
      className={clsx(styles.window, className)}
      onClick={holdUnfolding}
      onKeyDown={goToStart}
      onWheel={reachEnd}
      onScroll={({ currentTarget }) => {
        // Before the window shows itself at its new place.
        flushSync(update);
        onScroll?.(-currentTarget.scrollTop);
      }}
    >
      <div className={styles.content}>
        <div style={{ height: heightAbove }} />
        <div ref={container}>
          {drawn.map((row) => (
            <DrawnRow key={row.key} row={row} drawRow={drawRow as DrawnRowProps["drawRow"]} />
          ))}
        </div>
        <div style={{ height: heightBelow }} />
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

/** While the list grows, its end would move away from a wheel that is about to reach it. */
function reachEnd({ deltaY, currentTarget: window }: WheelEvent<HTMLElement>): void {
  if (deltaY > 0 && deltaY >= -window.scrollTop) window.scrollTop = 0;
}

/** The browser's own glide would end where the end was when it began, and it may move on. */
function glideToEnd(window: HTMLElement): void {
  const isMoving = !matchMedia("(prefers-reduced-motion: reduce)").matches;
  const interruption = new AbortController();
  window.addEventListener("wheel", () => interruption.abort(), interruption);
  window.scrollTop = isMoving ? Math.max(window.scrollTop, -longestGlide) : 0;
  const glide = () => {
    if (interruption.signal.aborted) return;
    window.scrollTop = Math.ceil(window.scrollTop * 0.8);
    if (window.scrollTop < 0) requestAnimationFrame(glide);
    else interruption.abort();
  };
  glide();
}

/** What unfolds at the end of the list would push its own head away. */
function holdUnfolding({ target, currentTarget: window }: MouseEvent<HTMLElement>): void {
  const head = (target as Element).closest('[aria-expanded="false"]');
  if (!head || window.scrollTop < 0) return;
  const { top } = head.getBoundingClientRect();
  requestAnimationFrame(() => {
    if (head.isConnected) window.scrollBy({ top: head.getBoundingClientRect().top - top });
  });
}
