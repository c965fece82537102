import { useCallback, useMemo } from "react";
import { Outlet } from "react-router";
import { chatStoreOf } from "#/pages/chat/data/chat-store-of";
import type { HostServices } from "#/pages/client/host-services";
import { ANONYMOUS_USER_ID } from "#/pages/client/user-profile";
import { DraftGuard } from "#/pages/kit/draft-guard";
import type { LayoutOutletContext } from "#/pages/kit/layout-outlet-context";
import { toast } from "#/pages/kit/toast";
import { useTranslate } from "#/pages/kit/use-translate";
import { sessionCheckOf } from "#/pages/session/session-check";
import { useUserProfile } from "#/pages/session/use-user-profile";
import { useWebStore } from "#/pages/session/web-store-provider";
import { SessionNotice } from "./session-notice";
import { AppSideNav } from "./side-nav";
import { SideNavColumn } from "./side-nav-column";
import { SideNavDrawer } from "./side-nav-drawer";
import { TopBarActions } from "./top-bar/top-bar-actions";
import { useLogin } from "./use-login";
import { useReadyUpdate } from "./use-ready-update";
import { useSideNav } from "./use-side-nav";
import styles from "./chat-layout.module.css";

/** What the two builds of the pages, and the tests, give the layout. */
export interface ChatLayoutOptions {
  /** Absent in the web build, as `openExternal` is. */
  readonly updateService?: HostServices["updates"];
  readonly openExternal?: (url: string) => Promise<void>;
  /** Starts a sign-in that comes back to `target`, or else to the current page. Fails when it can't start. */
  readonly startLogin: (target?: string) => Promise<void>;
  /**
   * Signs in without leaving the page. Ends when the user may be back, and fails when the sign-in did or couldn't
   * start.
   */
  readonly signInAgain: () => Promise<void>;
  /** Fails when the user is still signed in. Otherwise the page is left, and the answer never comes. */
  readonly onSignout: () => Promise<void>;
}

/** The frame of every page, for guests and users alike: the side navigation, and the page beside it. */
export function ChatLayout({
  startLogin,
  signInAgain,
  onSignout,
  openExternal,
  updateService,
}: ChatLayoutOptions) {
  const isLoggedIn = useUserProfile().uid !== ANONYMOUS_USER_ID;
  const webStore = useWebStore();
  const sessionCheck = sessionCheckOf(webStore);
  const signInHere = useCallback(async () => {
    await signInAgain();
    await sessionCheck.check();
  }, [signInAgain, sessionCheck]);
  const t = useTranslate();
  const signInOrTell = useCallback(
    () =>
      signInHere().catch((error: unknown) => {
        console.error("[session] signing in again failed", error);
        toast.error(t("chatWeb.sessionFailed"));
      }),
    [signInHere, t],
  );
  // Whoever was signed in has something open here.
  const login = useLogin(isLoggedIn ? signInOrTell : startLogin, isLoggedIn);
  const readyUpdate = useReadyUpdate(updateService) ? updateService : undefined;
  const sideNav = useSideNav();
  const { isDrawer, isOpen, toggle, hide } = sideNav;

  const context = useMemo<LayoutOutletContext>(
    () => ({
      isLoggedIn,
      requireLogin: login.start,
      openExternal,
      updateService,
      mobileSideNav: isDrawer,
      sideNavCollapsed: !isOpen,
      toggleSideNavCollapse: toggle,
      hideSideNav: hide,
      currentConversationId: () => chatStoreOf(webStore).conversationStore.$.current$.peek(),
      topBarRightContent: <TopBarActions isLoggedIn={isLoggedIn} readyUpdate={readyUpdate} />,
    }),
    [
      isLoggedIn,
      login.start,
      openExternal,
      updateService,
      isDrawer,
      isOpen,
      toggle,
      hide,
      webStore,
      readyUpdate,
    ],
  );

  const SideNavPlace = isDrawer ? SideNavDrawer : SideNavColumn;
  return (
    <div className={styles.frame}>
      <SideNavPlace sideNav={sideNav}>
        <AppSideNav isLoggedIn={isLoggedIn} login={login} onSignout={onSignout} hasUpdate={!!readyUpdate} />
      </SideNavPlace>
      <div className={styles.page}>
        {isLoggedIn && <SessionNotice sessionCheck={sessionCheck} signIn={signInHere} />}
        <DraftGuard />
        <Outlet context={context} />
      </div>
    </div>
  );
}
