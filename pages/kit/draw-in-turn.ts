import { flushSync } from "react-dom";
import type { Dispose } from "#/base/lifetime";

interface Piece {
  readonly element: Element;
  readonly draw: () => void;
}

/** So long a frame draws; to paint it takes about twice as long again. A piece that takes longer has a frame of its own. */
const longestMs = 16;

const waiting = new Set<Piece>();
let isCalled = false;

/**
 * Draws a piece of the page in the next frame, or, where more has come near than one frame has time for, in a later one: what
 * one sees comes first, and then what is nearest to it.
 */
export function drawInTurn(element: Element, draw: () => void): Dispose {
  const piece = { element, draw };
  waiting.add(piece);
  callFrame();
  return () => void waiting.delete(piece);
}

/** With more elements, a page takes long to get another width or theme, and to be left. */
const mostElements = 50_000;

/** Tells whether the page holds so much that what comes now is drawn only where one sees it. */
export const isPageFull = () => document.getElementsByTagName("*").length > mostElements;

function callFrame(): void {
  if (!isCalled) requestAnimationFrame(drawFrame);
  isCalled = true;
}

function drawFrame(): void {
  const begunAt = performance.now();
  // To look where pieces lie has the browser lay out what was drawn before them, so that this counts too.
  for (let next = nearest(); next && performance.now() - begunAt < longestMs; next = nearest()) {
    waiting.delete(next);
    flushSync(next.draw);
  }
  isCalled = false;
  // Between the frames the page does other things.
  if (waiting.size > 0) setTimeout(callFrame);
}

function nearest(): Piece | undefined {
  let found: Piece | undefined;
  let least = Infinity;
  for (const piece of waiting) {
    const { top, bottom } = piece.element.getBoundingClientRect();
    const distance = Math.max(0, top - innerHeight, -bottom);
    if (distance >= least) continue;
    found = piece;
    least = distance;
    if (distance === 0) break;
  }
  return found;
}
