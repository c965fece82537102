/*
 * Builds the rows of the navigation from the registered pages once, at load, and renders them with
 * the panels and the account's part that suit the current address and user. A click on a row goes
 * through one function, which decides between a new conversation, a sign-in, a full page load and
 * a plain navigation. The sign-in state comes from the caller, so the button for guests is busy
 * during a sign-in that a row has started as well.
 */
import { generatePath, matchPath, useLocation, useNavigate, useNavigation } from "react-router";
import { CreditInviteButton } from "#/pages/account/invitations/credit-invite-button";
import { SideNavCreditUsage } from "#/pages/account/side-nav-credit-usage";
import { chatStoreOf } from "#/pages/chat/data/chat-store-of";
import { SideNavChatPanel } from "#/pages/chat/ui/side-list/side-nav-chat-panel";
import { windowButtons } from "#/pages/client/desktop";
import { hostServices } from "#/pages/client/host-services";
import { isChatRoutePath, routes, routeSection } from "#/pages/client/routes";
import { Button } from "#/pages/kit/button";
import { ListRow } from "#/pages/kit/list-row";
import { useTranslate } from "#/pages/kit/use-translate";
import { useWebStore } from "#/pages/session/web-store-provider";
import { SideNavUploads } from "#/pages/storage/side-nav-uploads";
import { registeredPages } from "../registered-pages";
import { AccountMenu } from "./account-menu";
import { SideNavLogo } from "./side-nav-logo";
import type { Login } from "./use-login";
import styles from "./side-nav.module.css";

/**
 * Two lists, chat before work, each in the order of registration. A page without `navigation` gets
 * no row, and `navigation` may bring a label that replaces the title. Only the first path counts,
 * and `generatePath` gets no parameters: it drops optional ones but throws on a required one,
 * which would fail the load of this module.
 */
const groups = (["chat", "work"] as const).map((group) =>
  registeredPages.flatMap(({ paths: [path], title, navigation }) =>
    navigation?.group === group ? { label: title, ...navigation, path: generatePath(path) } : [],
  ),
);

interface AppSideNavProps {
  readonly isLoggedIn: boolean;
  readonly login: Login;
  readonly onSignout: () => Promise<void>;
  /** A new version waits for a restart. */
  readonly hasUpdate: boolean;
}

/** The ways to the pages, the user's conversations and the account. */
export function AppSideNav({ isLoggedIn, login, onSignout, hasUpdate }: AppSideNavProps) {
  const t = useTranslate();
  const chatStore = chatStoreOf(useWebStore());
  const { pathname } = useLocation();
  // A page that is opened for the first time has to be loaded before it shows.
  const comingPathname = useNavigation().location?.pathname ?? pathname;
  const navigate = useNavigate();

  // The order of the cases matters: the chat comes before the test for guests, so they can start a
  // conversation without signing in. For other pages a guest is sent to sign in with the path as
  // the target, and so arrives at the page they chose.
  function open(path: string): void {
    if (path === routes.chat) {
      // Runs wherever the user is, before any navigation. From "/chat/some-conversation" nothing
      // more follows here, from "/chat" the same address replaces itself so that the history
      // doesn't grow, and from another page a new entry is added.
      chatStore.newConversation();
      // The page of a conversation gives the new one its address itself.
      if (!isChatRoutePath(pathname)) void navigate(path, { replace: pathname === path });
    } else if (!isLoggedIn) login.start(path);
    // Its own headers keep whoever has opened this tab from closing it, once the user has copied the key there.
    else if (path === routes.imageGuide && !hostServices) location.assign(path);
    else void navigate(path);
  }

  // Taken from the page on show, not from the coming one. While a page loads, its row is marked
  // already, but the panels below stay with the page that is still visible.
  const section = routeSection(pathname);
  // The skills keep the conversations in view too. Elsewhere their place is empty, and signed-in
  // users see their credit usage instead.
  const isAroundChat = section === routes.chat || section === routes.skills;
  return (
    <div className={styles.nav}>
      <div className={styles.head}>{windowButtons !== "left" && <SideNavLogo />}</div>
      <nav className={styles.pages} aria-label={t("navigation")}>
        {groups.map(
          (pages, index) =>
            pages.length > 0 && (
              <div key={index} className={styles.group}>
                {pages.map(({ path, label, icon }) => (
                  <ListRow
                    key={path}
                    icon={icon}
                    current={!!matchPath({ path, end: path === routes.chat }, comingPathname)}
                    onClick={() => open(path)}
                  >
                    {t(label)}
                  </ListRow>
                ))}
              </div>
            ),
        )}
      </nav>
      <div className={styles.panel}>
        {isAroundChat && <SideNavChatPanel requireLogin={() => login.start()} />}
      </div>
      {isLoggedIn && <SideNavUploads />}
      {isLoggedIn && !isAroundChat && <SideNavCreditUsage />}
      <div className={styles.account}>
        {isLoggedIn ? (
          <>
            <AccountMenu onSignout={onSignout} showUpdateDot={hasUpdate} />
            <CreditInviteButton />
          </>
        ) : (
          <Button block busy={login.isLoading} icon="i-hugeicons:user" onClick={() => login.start()}>
            {login.isLoading ? t("chatWeb.loginLoading") : t("chatWeb.loginOnly")}
          </Button>
        )}
      </div>
    </div>
  );
}
