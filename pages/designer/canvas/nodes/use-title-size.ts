import { type RefCallback, useCallback } from "react";
import { observe } from "#/base/cell";
import { useAnyDesigner } from "../designer-context";
import { zoomLook } from "./detail-level";

/** For the head of a node: keeps its title readable from any distance, and styles nothing else anew. */
export function useTitleSize(): RefCallback<HTMLElement> {
  const { titleSize$ } = zoomLook(useAnyDesigner());
  return useCallback(
    (head: HTMLElement | null) =>
      observe(titleSize$, (size) => head?.style.setProperty("--title-size", `${size}px`)),
    [titleSize$],
  );
}
