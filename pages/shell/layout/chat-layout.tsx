import { Button } from "antd";
import { type ReactNode, useEffect } from "react";
import { Outlet, useSearchParams } from "react-router";
import type { HostServices } from "#/pages/client/host-services";
import { sameOriginUrl } from "#/pages/client/routes";
import { ANONYMOUS_USER_ID } from "#/pages/client/user-profile";
import { useTranslate } from "#/pages/kit/use-translate";
import { useUserProfile } from "#/pages/kit/use-user-profile";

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
export function KeshChatLayout({ startLogin, onSignout }: ChatLayoutOptions) {
  const t = useTranslate();
  const { uid, nickname } = useUserProfile();
  const isLoggedIn = uid !== ANONYMOUS_USER_ID;
  const [query] = useSearchParams();
  const isAsked = !isLoggedIn && query.get("login") === "1";
  useEffect(() => {
    if (isAsked) void startLogin(sameOriginUrl(query.get("redirect")));
  }, [isAsked, query, startLogin]);
  return (
    <>
      <header>
        {nickname}
        <Button type="link" onClick={() => void (isLoggedIn ? onSignout() : startLogin())}>
          {isLoggedIn ? t("chatWeb.logOut") : t("chatWeb.loginOnly")}
        </Button>
      </header>
      <Outlet />
    </>
  );
}
