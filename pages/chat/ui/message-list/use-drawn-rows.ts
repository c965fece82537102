import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from "react";
import { type Row, RowHeights, type RowRange } from "./row-heights";

interface DrawnRows<Item extends Row> {
  /** Belongs to the element through which the reader sees the list. Its position is 0 at the end, and below 0 above it. */
  readonly window: RefObject<HTMLDivElement | null>;
  /** Belongs to the element that holds the drawn rows and nothing else, each with its key in `data-key`. */
  readonly container: RefObject<HTMLDivElement | null>;
  readonly drawn: readonly Item[];
  /** The room of those that aren't drawn, in pixels. */
  readonly heightAbove: number;
  readonly heightBelow: number;
  /** Looks anew at which rows are near the window, after it has moved. */
  readonly update: () => void;
}

/** So far beyond the window rows are drawn, in pixels, to be there when it comes. */
const drawnAhead = 1600;
/** Selected rows are drawn wherever they are, for the selection to last, but not the whole of a long conversation. */
const mostSelected = 200;

/** Chooses the rows of a long list that are to be drawn: those near its window. */
export function useDrawnRows<Item extends Row>(rows: readonly Item[]): DrawnRows<Item> {
  const window = useRef<HTMLDivElement>(null);
  const container = useRef<HTMLDivElement>(null);
  const [heights] = useState(() => new RowHeights(160));
  const [range, setRange] = useState(() => heights.between(rows, 0, innerHeight));
  const [ahead, setAhead] = useState(0);

  function update(): void {
    const { scrollTop, clientHeight } = window.current!;
    const elements = [...container.current!.children] as HTMLElement[];
    for (const element of elements) {
      heights.set(element.dataset["key"]!, element.getBoundingClientRect().height);
    }
    const near = heights.between(rows, -scrollTop - ahead, -scrollTop + clientHeight + ahead);
    const next = withSelection(near, range, elements);
    if (next.from !== range.from || next.to !== range.to) setRange(next);
  }

  const follow = useEffectEvent(update);
  useLayoutEffect(() => follow());
  useEffect(() => {
    const observer = new ResizeObserver(() => follow());
    observer.observe(window.current!);
    observer.observe(container.current!);
    // What one doesn't see yet has time until one sees the rest.
    const idle = requestIdleCallback(() => setAhead(drawnAhead));
    return () => {
      observer.disconnect();
      cancelIdleCallback(idle);
    };
  }, []);

  const from = Math.min(range.from, rows.length);
  const to = Math.min(range.to, rows.length);
  return {
    window,
    container,
    drawn: rows.slice(rows.length - to, rows.length - from),
    heightAbove: heights.sum(rows, { from: to, to: rows.length }),
    heightBelow: heights.sum(rows, { from: 0, to: from }),
    update,
  };
}

/** A range, and those of the drawn rows that the user has selected, with what lies between. */
function withSelection(range: RowRange, drawn: RowRange, elements: readonly HTMLElement[]): RowRange {
  const { anchorNode, focusNode, isCollapsed } = getSelection()!;
  if (isCollapsed) return range;
  const places = [anchorNode, focusNode].flatMap((node) => {
    const index = elements.findIndex((element) => element.contains(node));
    return index < 0 ? [] : drawn.to - 1 - index;
  });
  const from = Math.min(range.from, ...places);
  const to = Math.max(range.to, ...places.map((place) => place + 1));
  return to - from <= mostSelected ? { from, to } : range;
}
