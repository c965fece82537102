/*
 * Moves the focus to the canvas inside the frame whenever the count of opened manifests changes.
 */
import { type RefObject, useEffect, useRef } from "react";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { useValue } from "#/pages/kit/use-value";
import { goOnAt } from "#/pages/kit/way-back";
import type { Ide } from "./ide";

/** Whoever opens a manifest goes on there: its canvas gets the keyboard. */
export function useOpenedCanvas({ openedCount$ }: Ide, frame: RefObject<HTMLElement | null>): void {
  const count = useValue(openedCount$);
  // Starts at the present count, so mounting alone doesn't take the focus, nor does an effect that
  // runs again for another frame.
  const former = useRef(count);
  useEffect(() => {
    if (count === former.current) return;
    former.current = count;
    const canvas = frame.current!.querySelector<HTMLElement>(`.${designerClasses.canvas}`);
    if (canvas) goOnAt(canvas);
  }, [count, frame]);
}
