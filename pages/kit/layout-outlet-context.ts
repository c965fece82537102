import type { ReactNode } from "react";
import { useOutletContext } from "react-router";
import type { Dispose } from "#/base/lifetime";
import type { HostServices } from "#/pages/client/host-services";

/** What the layout tells the page inside it, and lets it do. */
export interface LayoutOutletContext {
  readonly isLoggedIn: boolean;
  /** Starts a sign-in that comes back to `target`, or else to the current page. */
  readonly requireLogin: (target?: string) => void;
  /** Absent in the web build, as the updates are. */
  readonly openExternal?: ((url: string) => Promise<void>) | undefined;
  readonly updateService?: HostServices["updates"] | undefined;
  /** The window is so narrow that the side navigation is a drawer. */
  readonly mobileSideNav: boolean;
  /** Nothing of the side navigation is to be seen. */
  readonly sideNavCollapsed: boolean;
  readonly toggleSideNavCollapse: () => void;
  /** Gives the page the whole window until the answer is called. */
  readonly hideSideNav: (options?: { readonly animated?: boolean }) => Dispose;
  /** The conversation to which a way back to the chat leads. */
  readonly currentConversationId: () => string | undefined;
  /** What the pages of the chat show at the right of their top bars. */
  readonly topBarRightContent: ReactNode;
}

/** Absent where a page stands outside the layout. */
export function useLayoutOutletContext(): LayoutOutletContext | undefined {
  return useOutletContext<LayoutOutletContext | undefined>() ?? undefined;
}
