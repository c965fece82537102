/*
 * Draws the start page from the sign-in state it is given and passes clicks back to DesktopSignin,
 * holding no state of its own. The login button calls startLogin, and the resulting states come
 * back as props that decide whether the button is enabled and what the progress area shows.
 */
import { deployment } from "#/pages/client/deployment";
import { SlotText } from "#/pages/kit/slot-text";
import { useLanguage, useTranslate } from "#/pages/kit/use-translate";
import browserSignIn from "#/texts/source/tables/browser-sign-in";
import { tableTranslate } from "#/texts/table-translate";
import { StartPage } from "../start-page";
import type { DesktopSignin, SigninState } from "./desktop-signin";
import styles from "./sign-in-page.module.css";

interface SignInPageProps {
  readonly signin: DesktopSignin;
  /**
   * The caller has to deal with the two excluded kinds first; the switch in Progress relies on it
   * to cover every case.
   */
  readonly state: Exclude<SigninState, { kind: "checking" | "signed-in" }>;
}

/** What the desktop application shows while nobody is signed in. */
export function SignInPage({ signin, state }: SignInPageProps) {
  const t = useTranslate();
  const isSignedOut = state.kind === "signed-out";
  return (
    <StartPage>
      <div className={styles.card}>
        <button
          type="button"
          className={styles.login}
          disabled={!isSignedOut}
          onClick={() => void signin.startLogin()}
        >
          {isSignedOut ? t("chatWeb.login") : t("chatWeb.loginLoading")}
        </button>
        <p className={styles.terms}>
          <SlotText
            text={t.slotted("chatWeb.loginContent")}
            slots={{
              terms: <SiteLink path="/terms/">{t("chatWeb.terms")}</SiteLink>,
              privacy: <SiteLink path="/privacy/">{t("chatWeb.privacy")}</SiteLink>,
            }}
          />
        </p>
      </div>
      <div className={styles.progress} role="status">
        <Progress signin={signin} state={state} />
      </div>
    </StartPage>
  );
}

function Progress({ signin, state }: SignInPageProps) {
  const t = tableTranslate(browserSignIn, useLanguage());
  switch (state.kind) {
    case "opening-browser":
      return null;
    // The login button is disabled meanwhile, so going back is how the user starts over from here.
    // It also drops the attempt, so a link from the abandoned one no longer signs anybody in.
    case "in-browser":
      return (
        <>
          <p>{t("continueInBrowser")}</p>
          <button type="button" className={styles.back} onClick={() => signin.goBack()}>
            <span aria-hidden>←</span> {t("goBackAndTry")}
          </button>
        </>
      );
    // After going back `failed` is false and nothing is rendered; the message appears only when
    // the attempt itself failed.
    case "signed-out":
      return state.failed && <p className={styles.failure}>{t("authFailed")}</p>;
  }
}

/**
 * A path with a leading slash replaces the whole path of the site's address instead of being
 * appended to it.
 */
function SiteLink({ path, children }: { readonly path: string; readonly children: string }) {
  return (
    <a href={new URL(path, deployment().productSiteURL).href} target="_blank" rel="noreferrer">
      {children}
    </a>
  );
}
