import { useCallback, useState } from "react";
import { useLocation } from "react-router";
import type { Dispose } from "#/base/lifetime";
import { resizeSideNav } from "./side-nav-width";
import { useIsMobileLayout } from "./use-is-mobile-layout";

export interface SideNav {
  /** In a narrow window it lies over the page, and closes whenever one goes somewhere. */
  readonly isDrawer: boolean;
  readonly isOpen: boolean;
  /** Whether one sees it come and go. */
  readonly isAnimated: boolean;
  readonly toggle: () => void;
  readonly closeDrawer: () => void;
  readonly resize: (width: number, before: number) => void;
  /** Hides it until the answer is called. What the user has chosen stays. */
  readonly hide: (options?: { readonly animated?: boolean }) => Dispose;
}

/** Whether the side navigation is there: as the user left it, and as the page needs it. */
export function useSideNav(): SideNav {
  const isDrawer = useIsMobileLayout();
  const { key, search } = useLocation();
  const visit = isDrawer ? key : undefined;
  const [drawer, setDrawer] = useState({ isOpen: false, visit });
  if (drawer.visit !== visit) setDrawer({ isOpen: false, visit });
  const [column, setColumn] = useState(() => ({
    // A link to a figure shows the figure alone.
    isClosed: !!new URLSearchParams(search).get("figure"),
    hidingPages: 0,
    isAnimated: true,
  }));

  const closeDrawer = useCallback(() => setDrawer((before) => ({ ...before, isOpen: false })), []);
  const toggle = useCallback(() => {
    if (isDrawer) setDrawer((before) => ({ ...before, isOpen: !before.isOpen }));
    else setColumn((before) => ({ ...before, isClosed: !before.isClosed, isAnimated: true }));
  }, [isDrawer]);
  const resize = useCallback((width: number, before: number) => {
    const isClosed = !resizeSideNav(width, before);
    setColumn((before) =>
      before.isClosed === isClosed ? before : { ...before, isClosed, isAnimated: true },
    );
  }, []);
  const hide = useCallback(({ animated: isAnimated = true } = {}) => {
    const count = (change: number) =>
      setColumn((before) => ({ ...before, hidingPages: before.hidingPages + change, isAnimated }));
    count(1);
    return () => count(-1);
  }, []);

  const isOpen = isDrawer ? drawer.isOpen : !column.isClosed && column.hidingPages === 0;
  return { isDrawer, isOpen, isAnimated: column.isAnimated, toggle, closeDrawer, resize, hide };
}
