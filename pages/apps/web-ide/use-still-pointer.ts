/*
 * Remembers the row under the pointer and its distance from the top of the window, and scrolls the
 * parent by as much as that row moves when the list changes its size.
 */
import { useCallback } from "react";
import type { Dispose } from "#/base/lifetime";

/** For a list that scrolls in its parent: while rows come and go, the one under the pointer stays there. */
export function useStillPointer(): (list: HTMLElement) => Dispose {
  return useCallback((list) => {
    const place = list.parentElement!;
    let row: Element | null = null;
    let top = 0;
    // Also runs on scroll, so that people's own scrolling isn't taken back at the next change.
    const measure = () => (top = row?.getBoundingClientRect().top ?? 0);
    const point = ({ target }: Event) => {
      row = (target as Element).closest("li, summary");
      measure();
    };
    const leave = () => (row = null);
    const sizes = new ResizeObserver(() => {
      // A row at 100 that is pushed to 140 scrolls the parent 40 further, which brings it back to
      // 100. A row that has been removed is left out.
      if (row?.isConnected) place.scrollTop += row.getBoundingClientRect().top - top;
    });
    list.addEventListener("pointermove", point);
    list.addEventListener("pointerleave", leave);
    place.addEventListener("scroll", measure);
    sizes.observe(list);
    return () => {
      list.removeEventListener("pointermove", point);
      list.removeEventListener("pointerleave", leave);
      place.removeEventListener("scroll", measure);
      sizes.disconnect();
    };
  }, []);
}
