/*
 * Draws the menu behind the user's avatar: copying account details, going to settings or billing,
 * and signing out. The pages open through the router and are told where the user came from.
 * Signing out asks first, then leaves the rest to `onSignout`, and the menu keeps just whether
 * that is under way. An update shows twice, as a dot on the avatar and as a hint beside the
 * settings.
 */
import { useState } from "react";
import { useLocation, useNavigate } from "react-router";
import { formatAccountInfo } from "#/pages/account/account-info";
import { makeBackToChatState, routes } from "#/pages/client/routes";
import { confirmLeaving } from "#/pages/kit/confirm-leaving";
import { Menu, MenuContent, MenuItem, MenuSeparator, MenuTrigger } from "#/pages/kit/menu";
import { toast } from "#/pages/kit/toast";
import { useCopy } from "#/pages/kit/use-copy";
import { useTranslate } from "#/pages/kit/use-translate";
import { UserAvatar } from "#/pages/kit/user-avatar";
import { useUserProfile } from "#/pages/session/use-user-profile";
import styles from "./account-menu.module.css";

interface AccountMenuProps {
  /** Fails when the user is still signed in. Otherwise the page is left, and the answer never comes. */
  readonly onSignout: () => Promise<void>;
  /** A new version waits for a restart, which the settings offer. */
  readonly showUpdateDot: boolean;
}

/** Shows who is signed in, and what they can do about their account. */
export function AccountMenu({ onSignout, showUpdateDot }: AccountMenuProps) {
  const t = useTranslate();
  const copy = useCopy();
  const user = useUserProfile();
  // This is the router's location and hides the global one of the same name.
  const location = useLocation();
  const navigate = useNavigate();
  const [isSigningOut, setIsSigningOut] = useState(false);

  // The current location travels in the navigation state, not in the address, so that the opened
  // page can lead back to the chat.
  const open = (path: string) => void navigate(path, { state: makeBackToChatState(location) });

  async function signOut(): Promise<void> {
    // Nothing has changed yet at this point, so whoever declines finds the menu as it was.
    if (!(await confirmLeaving(t("chatWeb.logOut"), t))) return;
    setIsSigningOut(true);
    try {
      await onSignout();
    } catch (error) {
      console.error("[UserAvatarDropdown] Failed to sign out:", error);
      toast.error(t("chatWeb.logOutFailed"));
    }
    // Reached after a failure, which makes the item usable for another try. While a successful
    // sign-out leaves the page, the promise stays open and the item goes on spinning.
    setIsSigningOut(false);
  }

  // The sign-out item doesn't close the menu, or its progress would be out of sight, and it is
  // disabled meanwhile so that a second click starts nothing. The showcase entries exist in
  // development builds only, which is why their labels are not translated.
  return (
    <Menu>
      <MenuTrigger className={styles.trigger}>
        <UserAvatar user={user} dot={showUpdateDot} />
        <span className={styles.name}>{user.nickname}</span>
      </MenuTrigger>
      <MenuContent side="top" sideOffset={8} className={styles.menu}>
        <div className={styles.header}>
          <UserAvatar user={user} size={32} />
          <div className={styles.names}>
            <div className={styles.name}>{user.nickname}</div>
            <div className={styles.username}>{user.username}</div>
          </div>
        </div>
        <MenuSeparator />
        <MenuItem onClick={() => void copy(formatAccountInfo(user, t), t("settings.accountInfoCopied"))}>
          <i className="i-hugeicons:copy-01" />
          {t("settings.copyAccountInfo")}
        </MenuItem>
        <MenuItem onClick={() => open(routes.settings)}>
          <i className="i-hugeicons:settings-02" />
          {t("settings.title")}
          {showUpdateDot && <span className={styles.hint}>({t("settings.aboutUpdateAvailable")})</span>}
        </MenuItem>
        <MenuItem onClick={() => open(routes.billing)}>
          <i className="i-hugeicons:chart" />
          {t("billing.navTitle")}
        </MenuItem>
        {import.meta.env.DEV && (
          <>
            <MenuItem onClick={() => open("/showcase")}>
              <i className="i-hugeicons:paint-board" />
              Showcase
            </MenuItem>
            <MenuItem onClick={() => open("/showcase/designer")}>
              <i className="i-hugeicons:workflow-square-01" />
              Showcase of the designer
            </MenuItem>
          </>
        )}
        <MenuSeparator />
        <MenuItem closeOnClick={false} disabled={isSigningOut} onClick={() => void signOut()}>
          <i className={isSigningOut ? "i-hugeicons:loading-03 is-spinning" : "i-hugeicons:logout-03"} />
          {isSigningOut ? t("chatWeb.logOutLoading") : t("chatWeb.logOut")}
        </MenuItem>
      </MenuContent>
    </Menu>
  );
}
