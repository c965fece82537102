import { useCallback } from "react";
import { observe } from "#/base/cell";
import type { Dispose } from "#/base/lifetime";
import { useAnyDesigner } from "../designer-context";
import { zoomLook } from "./detail-level";

/** For the head of a node: keeps its title readable from any distance, and styles nothing else anew. */
export function useTitleSize(): (head: HTMLElement) => Dispose {
  const { titleSize$ } = zoomLook(useAnyDesigner());
  return useCallback(
    (head) => observe(titleSize$, (size) => head.style.setProperty("--title-size", `${size}px`)),
    [titleSize$],
  );
}
