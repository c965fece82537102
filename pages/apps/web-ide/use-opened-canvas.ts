import { type RefObject, useEffect, useRef } from "react";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { isInDialog, isSomebodyWriting } from "#/pages/kit/keyboard-holder";
import { useValue } from "#/pages/kit/use-value";
import { goOnAt } from "#/pages/kit/way-back";
import type { Ide } from "./ide";

/** Whoever opens another manifest goes on there: its canvas has the keyboard. What opens by itself leaves that alone. */
export function useOpenedCanvas(ide: Ide, frame: RefObject<HTMLElement | null>): void {
  const path = useValue(ide.focusedResource$);
  const count = useValue(ide.focusCount$);
  const former = useRef({ path, count });
  useEffect(() => {
    const before = former.current;
    former.current = { path, count };
    if (count === before.count) return; // it has got another name
    const isWanted = isInDialog() || (before.path !== undefined && !isSomebodyWriting());
    const canvas = frame.current!.querySelector<HTMLElement>(`.${designerClasses.canvas}`);
    if (canvas && isWanted) goOnAt(canvas);
  }, [count, frame, path]);
}
