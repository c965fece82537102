import type { ReactNode } from "react";
import { useOutletContext } from "react-router";
import type { UpdateStatus } from "#/contracts/host/updates";
import type { HostServices } from "#/pages/client/host-services";

/** What the layout tells the page inside it, and lets it do. */
export interface LayoutOutletContext {
  /** In a narrow window: the drawer is closed. */
  readonly sideNavCollapsed: boolean;
  /** In a wide window, whether or not it is one now. */
  readonly sideNavHidden: boolean;
  /** The window is so narrow that the navigation is a drawer. */
  readonly mobileSideNav: boolean;
  readonly mobileSideNavOpen: boolean;
  readonly sideNavTransitionDisabled: boolean;
  readonly showSideNavExpandInTopBar: boolean;
  readonly isLoggedIn: boolean;
  /** Absent in the web build, as the updates are. */
  readonly openExternal?: ((url: string) => Promise<void>) | undefined;
  readonly updateService?: HostServices["updates"] | undefined;
  readonly updatePayload: UpdateStatus | null;
  /** An update waits for the user. */
  readonly showUpdateDot: boolean;
  readonly topBarRightContent?: ReactNode;
  /** Starts a sign-in that comes back to `target`, or else to the current page. */
  readonly requireLogin: (target?: string) => void;
  readonly toggleSideNavCollapse: () => void;
  readonly setHideSideNav: (hidden: boolean, options?: { readonly animated?: boolean }) => void;
}

/** Absent where a page stands outside the layout. @public */
export function useLayoutOutletContext(): LayoutOutletContext | undefined {
  return useOutletContext<LayoutOutletContext | undefined>() ?? undefined;
}
