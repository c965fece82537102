import { type PointerEvent as ReactPointerEvent, useEffect, useLayoutEffect, useRef } from "react";

interface PointerDrag<Start> {
  /** The pointer is down. The answer goes to the others. */
  readonly onStart: (down: ReactPointerEvent<HTMLElement>) => Start;
  /** Gets how far the pointer is from where it went down. */
  readonly onMove: (way: { readonly x: number; readonly y: number }, start: Start) => void;
  readonly onEnd?: (hasMoved: boolean, start: Start) => void;
  /** How far the pointer may tremble while it clicks, in pixels. */
  readonly slack?: number;
}

/** Follows a pressed pointer wherever it goes, until it is released or the view ends. Answers what takes the press. */
export function usePointerDrag<Start>(drag: PointerDrag<Start>) {
  const latest = useRef(drag);
  useLayoutEffect(() => {
    latest.current = drag;
  });
  const stop = useRef<() => void>(undefined);
  useEffect(() => () => stop.current?.(), []);

  return function startDrag(down: ReactPointerEvent<HTMLElement>): void {
    if (!down.isPrimary || down.button !== 0) return;
    stop.current?.();
    const start = drag.onStart(down);
    const listening = new AbortController();
    const { signal } = listening;
    stop.current = () => listening.abort();
    let hasMoved = false;
    const end = () => {
      listening.abort();
      latest.current.onEnd?.(hasMoved, start);
    };
    const move = ({ isPrimary, buttons, clientX, clientY }: PointerEvent) => {
      if (!isPrimary) return;
      // The button may have been released where nobody could tell us.
      if (buttons === 0) return end();
      const way = { x: clientX - down.clientX, y: clientY - down.clientY };
      hasMoved ||= Math.hypot(way.x, way.y) > (drag.slack ?? 0);
      if (hasMoved) latest.current.onMove(way, start);
    };
    addEventListener("pointermove", move, { signal });
    for (const name of ["pointerup", "pointercancel", "blur"]) addEventListener(name, end, { signal });
  };
}
