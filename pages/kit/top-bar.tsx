import clsx from "clsx";
import { type ReactNode, useLayoutEffect } from "react";
import { isDesktopApp, windowButtons } from "#/pages/client/desktop";
import { useLayoutOutletContext } from "./layout-outlet-context";
import { SideNavCollapseButton } from "./side-nav-collapse-button";
import { useTranslate } from "./use-translate";
import heardOnly from "./heard-only.module.css";
import styles from "./top-bar.module.css";

interface ChatTopBarProps {
  readonly title?: string;
  /** Follows the title. */
  readonly children?: ReactNode;
  /** Something at the right of the chat has taken the room of the side navigation. */
  readonly workspaceOpen?: boolean;
}

/** The top bar of the pages around the chat: the way to the side navigation, the title and what the layout adds. */
export function ChatTopBar({ title, children, workspaceOpen = false }: ChatTopBarProps) {
  const layout = useLayoutOutletContext();
  return (
    <TopBar
      title={title}
      hideSideNavToggle={workspaceOpen}
      isLast={!workspaceOpen}
      end={layout?.topBarRightContent}
    >
      {children}
    </TopBar>
  );
}

interface ChatAreaPageProps {
  readonly title: string;
  readonly children: ReactNode;
}

/** A page around the chat under its title. */
export function ChatAreaPage({ title, children }: ChatAreaPageProps) {
  return (
    <div className={styles.page}>
      <ChatTopBar title={title} />
      <div className={styles.content}>{children}</div>
    </div>
  );
}

interface DesktopAppTopBarProps {
  readonly title: string;
  /** At the end of the bar. */
  readonly extra?: ReactNode;
  /** The page takes the whole window and has a way back of its own. */
  readonly immersive?: boolean;
  readonly children: ReactNode;
}

/** A page under its title. A wide browser window has no bar, unless that leads back to a side navigation that is hidden. */
export function DesktopAppTopBar({ title, extra, immersive = false, children }: DesktopAppTopBarProps) {
  const layout = useLayoutOutletContext();
  const hideSideNav = layout?.hideSideNav;
  const needsToggle = !immersive && layout?.sideNavCollapsed;
  useLayoutEffect(
    () => (immersive ? hideSideNav?.({ animated: false }) : undefined),
    [immersive, hideSideNav],
  );
  return (
    <div className={styles.page}>
      {isDesktopApp || layout?.mobileSideNav || needsToggle ? (
        <TopBar title={title} hideSideNavToggle={immersive} end={extra} />
      ) : (
        <h1 className={heardOnly.text}>{title}</h1>
      )}
      <div className={styles.content}>{children}</div>
    </div>
  );
}

interface TopBarProps {
  readonly title: string | undefined;
  readonly hideSideNavToggle: boolean;
  /** It reaches to the right edge of the window. */
  readonly isLast?: boolean;
  readonly children?: ReactNode;
  readonly end: ReactNode;
}

/** Moves the window, and leaves room for the window's own buttons. */
function TopBar({ title, hideSideNavToggle, isLast = true, children, end }: TopBarProps) {
  const t = useTranslate();
  const layout = useLayoutOutletContext();
  const isFirst = !layout || layout.mobileSideNav || layout.sideNavCollapsed;
  return (
    <header
      className={clsx(
        styles.bar,
        windowButtons === "left" && isFirst && styles.afterButtons,
        windowButtons === "right" && (isLast ? styles.beforeButtons : styles.besideWorkspace),
      )}
    >
      {layout && !hideSideNavToggle && (
        <SideNavCollapseButton
          className={styles.toggle}
          collapsed={layout.sideNavCollapsed}
          expandLabel={t("expand")}
          collapseLabel={t("collapse")}
          onClick={layout.toggleSideNavCollapse}
        />
      )}
      {title && <h1 className={styles.title}>{title}</h1>}
      {children && <div className={styles.group}>{children}</div>}
      {end && <div className={clsx(styles.group, styles.end)}>{end}</div>}
    </header>
  );
}
