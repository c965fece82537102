/*
 * Lays the navigation beside the page at the stored width and lets a handle change that width.
 * Hiding doesn't unmount it: the column moves out by its own width and becomes inert, so its
 * content keeps its state but takes no focus or clicks.
 */
import type { ReactNode } from "react";
import { ResizeHandle } from "#/pages/kit/resize-handle";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { sideNavWidth$ } from "./side-nav-width";
import type { SideNav } from "./use-side-nav";
import styles from "./side-nav-column.module.css";

interface SideNavPlaceProps {
  readonly sideNav: SideNav;
  readonly children: ReactNode;
}

/** The side navigation beside the page. */
export function SideNavColumn({ sideNav, children }: SideNavPlaceProps) {
  const t = useTranslate();
  // At a width of 270 the left margin is 0 when open and -270 when hidden, which gives the page
  // the whole room.
  const width = useValue(sideNavWidth$);
  return (
    <aside
      className={styles.column}
      style={{ width, marginLeft: sideNav.isOpen ? 0 : -width }}
      data-state={sideNav.isOpen ? "open" : "hidden"}
      data-animated={sideNav.isAnimated || undefined}
      inert={!sideNav.isOpen}
    >
      <div className={styles.content}>{children}</div>
      <ResizeHandle label={t("navigation")} offset={width} onChange={sideNav.resize} />
    </aside>
  );
}
