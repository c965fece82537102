/*
 * Shows the page behind an invitation link: it reads the code from the address, claims it as soon
 * as it is rendered, and offers the actions that suit the outcome. useClaim runs the claim and
 * hands back its result, from which the headings, the notice and the buttons follow. A retry, a
 * new code or a changed login starts another claim, and the page is back to its checking state
 * until that one is settled. On iOS devices the page also tries to open the mobile application,
 * apart from the claim.
 */
import { useCallback, useEffect, useState } from "react";
import { useNavigate, useSearchParams } from "react-router";
import { shownLine } from "#/base/foreign-text/shown-line";
import { routes } from "#/pages/client/routes";
import { signInUrl } from "#/pages/client/sign-in-url";
import { Button } from "#/pages/kit/button";
import { useLayoutOutletContext } from "#/pages/kit/layout-outlet-context";
import logo from "#/pages/kit/logo.svg";
import { OverlayScrollbar } from "#/pages/kit/theme/overlay-scrollbar";
import { useTranslate } from "#/pages/kit/use-translate";
import { type Claim, claimInvitation } from "./claim-invitation";
import { ClaimStatus } from "./claim-status";
import { buildInviteDeepLink, readInvitationCode } from "./invitation-links";
import { claimIOSDeepLinkAutoOpen, isIOSDevice } from "./mobile-app";
import { useCopyInviteLink } from "./use-copy-invite-link";
import styles from "./invite-page.module.css";

/** Where the link to an invitation leads. */
export function PageCreditInvite() {
  const t = useTranslate();
  const navigate = useNavigate();
  const code = readInvitationCode(useSearchParams()[0]);
  const { claim, retry } = useClaim(code);
  const { isCopying, copyLink } = useCopyInviteLink({ alsoUsedUp: true });
  const isInApp = code !== "" && isIOSDevice();
  // Kept the same between renders for one code, as the effect below depends on it and would
  // otherwise run after each render.
  const openMobileApp = useCallback(() => location.assign(buildInviteDeepLink(code)), [code]);
  useEffect(() => {
    // The order matters: claiming the automatic opening uses it up for this code, so it must be
    // asked for only where the application can be opened. The button stays for later attempts.
    if (isInApp && claimIOSDeepLinkAutoOpen(code)) openMobileApp();
  }, [isInApp, code, openMobileApp]);

  // False while the claim is still running, so one's own invitation first appears under the
  // general headings.
  const isOwn = claim?.kind === "self_invitation";
  return (
    <OverlayScrollbar className={styles.scroller}>
      <main className={styles.page}>
        <div className={styles.panel}>
          <img src={logo} alt="" className={styles.logo} />
          <div className={styles.brand}>{t("creditInvite.brandTitle")}</div>
          <h1 className={styles.title}>
            {t(isOwn ? "creditInvite.selfInvitationHeroTitle" : "creditInvite.activationTitle")}
          </h1>
          <p className={styles.quiet}>
            {t(isOwn ? "creditInvite.selfInvitationHeroDescription" : "creditInvite.activationDescription")}
          </p>
          {isInApp && (
            <div className={styles.app}>
              <Button variant="primary" block icon="i-hugeicons:smart-phone-01" onClick={openMobileApp}>
                {t("creditInvite.openIOSApp")}
              </Button>
              <p className={styles.quiet}>{t("creditInvite.openIOSAppDescription")}</p>
            </div>
          )}
          {claim?.kind === "need_login" && (
            <Button
              variant="primary"
              block
              onClick={() => location.assign(signInUrl({ redirect: location.origin, invitationCode: code }))}
            >
              {t("creditInvite.registerNow")}
            </Button>
          )}
          <div className={styles.code}>
            <span className={styles.quiet}>{t("creditInvite.codeLabel")}</span>
            <strong>{shownLine(code) || "--"}</strong>
          </div>
          <ClaimStatus claim={claim} />
          <footer className={styles.actions}>
            {isOwn && (
              <Button variant="primary" icon="i-hugeicons:link-01" busy={isCopying} onClick={copyLink}>
                {t("creditInvite.copyLink")}
              </Button>
            )}
            {claim?.kind === "failed" && (
              <Button variant="primary" onClick={retry}>
                {t("creditInvite.retry")}
              </Button>
            )}
            {(claim?.kind === "accepted" || claim?.kind === "already_accepted") && (
              <Button variant="primary" onClick={() => void navigate(routes.billing)}>
                {t("creditInvite.viewUsage")}
              </Button>
            )}
            <Button onClick={() => void navigate(routes.chat)}>{t("creditInvite.goToChat")}</Button>
          </footer>
        </div>
      </main>
    </OverlayScrollbar>
  );
}

/** What has come of the invitation; nothing while it is looked into. Only the newest look counts. */
function useClaim(code: string): { readonly claim: Claim | undefined; readonly retry: () => void } {
  // A missing layout context counts as a guest, who is never sent on to accept the invitation.
  const isLoggedIn = !!useLayoutOutletContext()?.isLoggedIn;
  const [tries, setTries] = useState(1);
  // Names one attempt by all that sets it apart: a retry turns "1 true FRIEND" into "2 true
  // FRIEND", which runs the effect again although code and login are the same.
  const look = `${tries} ${isLoggedIn} ${code}`;
  const [found, setFound] = useState<{ readonly look: string; readonly claim: Claim }>();
  useEffect(() => {
    let isNewest = true;
    void claimInvitation(code, isLoggedIn).then((claim) => {
      // An answer that arrives after a newer look has begun, or after the page is gone, is
      // dropped. The request itself isn't cancelled and may still have claimed the reward.
      if (isNewest) setFound({ look, claim });
    });
    return () => {
      isNewest = false;
    };
  }, [look, code, isLoggedIn]);
  // Comparing the looks hides an old result in the very render that changes the code or login,
  // before the effect has run. Without it, the outcome of the former code would stay until the new
  // one is known.
  return { claim: found?.look === look ? found.claim : undefined, retry: () => setTries(tries + 1) };
}
