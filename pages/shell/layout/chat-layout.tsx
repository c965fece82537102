import type { ReactNode } from "react";
import { Outlet } from "react-router";
import type { HostServices } from "#/pages/client/host-services";

/** What the two builds of the pages, and the tests, give the layout. */
export interface ChatLayoutOptions {
  /** The logo row of the side navigation. */
  readonly header?: "cat" | "logo" | { readonly icon: ReactNode; readonly label: string };
  readonly hideSideNavLogoIcon?: boolean;
  /** In pixels, as the next one. */
  readonly sideNavItemHeight?: number;
  readonly sideNavCollapsedItemHeight?: number;
  readonly topBarRightContent?: ReactNode;
  /** Absent in the web build, as `openExternal` is. */
  readonly updateService?: HostServices["updates"];
  readonly autoDownloadUpdates?: boolean;
  readonly openExternal?: (url: string) => Promise<void>;
  /** Starts a sign-in that comes back to `target`, or else to the current page. Fails when it can't start. */
  readonly startLogin: (target?: string) => Promise<void>;
  /** Fails when the user is still signed in. Otherwise the page is left, and the answer never comes. */
  readonly onSignout: () => Promise<void>;
}

/** The frame of every page, for guests and users alike. */
export function KeshChatLayout(_options: ChatLayoutOptions) {
  return <Outlet />;
}
