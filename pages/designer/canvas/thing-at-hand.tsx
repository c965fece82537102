import { type RefObject, useEffect } from "react";
import type { AnyNodeStore } from "#/pages/designer/core/designer-store";
import { isSomebodyWriting } from "#/pages/kit/keyboard-holder";
import { useValue } from "#/pages/kit/use-value";
import { goOnAt } from "#/pages/kit/way-back";
import { useDesigner } from "./designer-context";

interface ThingAtHandProps {
  readonly canvas: RefObject<HTMLElement | null>;
}

/** Gives the keyboard to what people go on with. Whoever has begun to write elsewhere keeps it. */
export function ThingAtHand({ canvas }: ThingAtHandProps) {
  const store = useValue(useDesigner().atHand$);
  return store && <Taker canvas={canvas} store={store} />;
}

/** The canvas hides what it hasn't measured yet, and what is hidden can't have the keyboard. */
function Taker({ canvas, store }: ThingAtHandProps & { readonly store: AnyNodeStore }) {
  const { atHand$ } = useDesigner();
  const isMeasured = useValue(store.measured$) !== undefined;
  useEffect(() => {
    if (!isMeasured) return undefined;
    const frame = requestAnimationFrame(() => {
      const id = CSS.escape(store.elementId);
      const element = canvas.current!.querySelector<HTMLElement>(`.react-flow__node[data-id="${id}"]`);
      if (element && !isSomebodyWriting()) goOnAt(element);
      atHand$.set(undefined);
    });
    return () => cancelAnimationFrame(frame);
  }, [atHand$, canvas, isMeasured, store]);
  return null;
}
