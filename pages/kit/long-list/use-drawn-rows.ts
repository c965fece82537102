import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from "react";
import { whenIdle } from "#/pages/client/when-idle";
import { whatPlays } from "../play-alone";
import { dialogOpeners } from "../way-back";
import { type ListStart, type Row, RowHeights, type RowRange } from "./row-heights";

interface DrawnRows<Item extends Row> {
  /** Belongs to the element through which the reader sees the list. Its position is 0 where the list starts. */
  readonly window: RefObject<HTMLDivElement | null>;
  /** Belongs to the element that holds the drawn rows and nothing else, each with its key in `data-key`. */
  readonly container: RefObject<HTMLDivElement | null>;
  readonly drawn: readonly Item[];
  /** How high a row is that is drawn far from the window, in pixels: it needs no layout. Nothing for those near it. */
  readonly heightOfFar: (row: Item) => number | undefined;
  /** The room of those that aren't drawn, in pixels. */
  readonly heightAbove: number;
  readonly heightBelow: number;
  /** The row at the other end from the start is drawn. */
  readonly isLastDrawn: boolean;
  /** Looks anew at which rows are near the window, after it has moved. */
  readonly update: () => void;
  /** How far a row lies from the start of the list, in pixels; nothing where there is no such row. */
  readonly distanceOf: (key: string) => number | undefined;
}

/** So far beyond the window rows are drawn, in pixels, to be there when it comes. */
const drawnAhead = 1600;
/** They come one or a few at a time: each can hold thousands of formulas. */
const aheadAtOnce = 160;
/** So many more rows of a list that is drawn whole come at a time, on both sides, where they take no longer than this. */
const mostAtOnce = 10;
const longestStepMs = 20;
/** Thousands of rows may turn out to have no height, and React ends a page that draws itself anew 50 times in one go. */
const mostStepsInOneGo = 20;
/** Rows in use stay drawn wherever they are, but not the whole of a long conversation for their sake. */
const mostInUse = 200;

interface DrawnRowsOptions {
  readonly start: ListStart;
  readonly heightGuess: number;
  /** Up to so many rows are all drawn, as soon as there is time for it. */
  readonly wholeUpTo: number;
}

/** Chooses the rows of a long list that are to be drawn: those near its window. */
export function useDrawnRows<Item extends Row>(
  rows: readonly Item[],
  { start, heightGuess, wholeUpTo }: DrawnRowsOptions,
): DrawnRows<Item> {
  const window = useRef<HTMLDivElement>(null);
  const container = useRef<HTMLDivElement>(null);
  const [heights] = useState(() => new RowHeights(heightGuess, start));
  const [range, setRange] = useState(() => heights.between(rows, 0, innerHeight));
  const [ahead, setAhead] = useState(0);

  // Drawn rows stay drawn where others come or go before them, and the browser keeps what the reader sees in its place.
  const [former, setFormer] = useState(rows);
  if (rows !== former) {
    setFormer(rows);
    const way = heights.wayOf(former, rows, range);
    if (way !== 0) setRange({ from: Math.max(0, range.from + way), to: range.to + way });
  }

  const steps = useRef(0);
  function update(): void {
    const { scrollTop, clientHeight } = window.current!;
    const distance = Math.abs(scrollTop);
    const elements = [...container.current!.children] as HTMLElement[];
    for (const element of elements) {
      heights.set(element.dataset["key"]!, element.getBoundingClientRect().height);
    }
    const seen = heights.between(rows, distance, distance + clientHeight);
    // Where the reader has jumped, what is seen comes first.
    const hasJumped = seen.from < range.from || seen.to > range.to;
    if (hasJumped) setAhead(0);
    const near = hasJumped ? seen : heights.between(rows, distance - ahead, distance + clientHeight + ahead);
    const used = nodesInUse().flatMap(
      (node) => elements.find((element) => element.contains(node ?? null))?.dataset["key"] ?? [],
    );
    const next = withPlaces(
      near,
      used.map((key) => heights.placeOf(rows, key)),
    );
    if (next.from !== range.from || next.to !== range.to) setRange(next);
    else steps.current = 0;
  }

  const follow = useEffectEvent(update);
  useLayoutEffect(() => {
    if (steps.current++ < mostStepsInOneGo) return follow();
    const frame = requestAnimationFrame(() => {
      steps.current = 0;
      follow();
    });
    return () => cancelAnimationFrame(frame);
  });
  // Ends with its elements: an ordinary effect outlives them, and may still hear of their last size.
  useLayoutEffect(() => {
    const observer = new ResizeObserver(() => follow());
    observer.observe(window.current!);
    observer.observe(container.current!);
    return () => observer.disconnect();
  }, []);
  // What one doesn't see yet has time until one sees the rest.
  useEffect(() => (ahead < drawnAhead ? whenIdle(() => setAhead(ahead + aheadAtOnce)) : undefined), [ahead]);

  const [farRows, setFarRows] = useState(0);
  const lastStep = useRef({ rows: 1, begunAt: 0 });
  const isWhole = rows.length <= wholeUpTo;
  const needsMore = isWhole && ahead >= drawnAhead && farRows < rows.length;
  useEffect(() => {
    if (!needsMore) return;
    const { rows: count, begunAt } = lastStep.current;
    const wasLong = performance.now() - begunAt > longestStepMs;
    return whenIdle(() => {
      lastStep.current = {
        rows: wasLong ? 1 : Math.min(2 * count, mostAtOnce),
        begunAt: performance.now(),
      };
      setFarRows(farRows + lastStep.current.rows);
    });
  }, [needsMore, farRows]);
  const beyond = isWhole ? farRows : 0;
  const from = Math.max(0, Math.min(range.from, rows.length) - beyond);
  const to = Math.min(range.to + beyond, rows.length);
  const heightBefore = heights.sum(rows, { from: 0, to: from });
  const heightAfter = heights.sum(rows, { from: to, to: rows.length });
  return {
    window,
    container,
    drawn: heights.slice(rows, { from, to }),
    heightOfFar(row) {
      if (beyond === 0) return undefined;
      const place = heights.placeOf(rows, row.key);
      const isFar = place < range.from || place >= range.to;
      return isFar ? heights.sum(rows, { from: place, to: place + 1 }) : undefined;
    },
    heightAbove: start === "top" ? heightBefore : heightAfter,
    heightBelow: start === "top" ? heightAfter : heightBefore,
    isLastDrawn: to === rows.length,
    update,
    distanceOf(key) {
      const place = heights.placeOf(rows, key);
      return place < 0 ? undefined : heights.sum(rows, { from: 0, to: place });
    },
  };
}

/** Where the user's selection of text begins and ends, what plays, a page that has the keyboard, and what opened a dialog. */
function nodesInUse(): readonly (Node | null | undefined)[] {
  const { anchorNode, focusNode, isCollapsed } = getSelection()!;
  const { activeElement } = document;
  const used = [whatPlays(), activeElement?.tagName === "IFRAME" ? activeElement : null, ...dialogOpeners()];
  return isCollapsed ? used : [anchorNode, focusNode, ...used];
}

/** A range, and further places with what lies between, unless that is too much. */
function withPlaces(range: RowRange, places: readonly number[]): RowRange {
  const from = Math.min(range.from, ...places);
  const to = Math.max(range.to, ...places.map((place) => place + 1));
  return to - from <= mostInUse ? { from, to } : range;
}
