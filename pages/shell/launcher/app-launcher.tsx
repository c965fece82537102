/*
 * Shows the state of a `Launcher` and hands it the clicks. The address names the application and
 * carries its nonce. Loading starts when the page appears, and opens the application by itself
 * once an id has come. The buttons open it again, get a new id or change the account.
 */
import { useEffect, useState } from "react";
import { signinNonceKey } from "#/contracts/host/signin";
import { Button } from "#/pages/kit/button";
import logo from "#/pages/kit/logo.svg";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { MessagePage } from "../message-page";
import { startWebLogin, switchWebAccount } from "../sign-in/web-signin";
import { Launcher } from "./launcher";
import styles from "./app-launcher.module.css";

const defaultApp = { appName: "ZAVIK", scheme: "zavik" };
/**
 * The address can only pick from these entries. An unknown or absent `protocol` gets the default,
 * so no scheme from the address ends up in a link.
 */
const launcherProtocols = new Map([
  ["zavik-ai", { appName: "ZAVIK AI", scheme: "zavik-ai" }],
  ["zavik-ai-local", { appName: "ZAVIK AI", scheme: "zavik-ai-local" }],
]);

/** The page that a desktop application opens in the browser to be signed in. */
export function AppLauncher() {
  const t = useTranslate();
  const query = new URLSearchParams(location.search);
  const { appName, scheme } = launcherProtocols.get(query.get("protocol") ?? "") ?? defaultApp;
  // One launcher lasts as long as the page, since it holds the timers and the link last opened. It
  // keeps the scheme and nonce of the first drawing.
  const [launcher] = useState(
    () =>
      new Launcher(
        { scheme, nonce: query.get(signinNonceKey) },
        {
          openLink: (link) => location.assign(link),
          signIn: () => void startWebLogin(),
        },
      ),
  );
  useEffect(() => {
    void launcher.load();
    // Stops the timers too, or a refresh could still open the application after the page has gone.
    return () => launcher.dispose();
  }, [launcher]);

  const state = useValue(launcher.$.state$);
  const isLoading = state.kind === "loading";
  const isOpening = state.kind === "opening";
  // After a failure the main button is disabled, and refreshing remains the way to try again. The
  // account line appears when ready and opening, and falls back from email to nickname to uid.
  return (
    <MessagePage
      image={logo}
      title={t("appLauncher.title", { appName })}
      action={
        <div className={styles.actions}>
          <Button
            variant="primary"
            block
            icon="i-hugeicons:link-square-02"
            busy={isLoading || isOpening}
            disabled={state.kind === "failed"}
            onClick={() => launcher.open()}
          >
            {t(isOpening ? "appLauncher.opening" : "appLauncher.openApp", { appName })}
          </Button>
          <Button
            variant="quiet"
            icon="i-hugeicons:refresh"
            busy={isLoading}
            onClick={() => void launcher.load()}
          >
            {t("refresh")}
          </Button>
          <Button variant="quiet" icon="i-hugeicons:user-switch" onClick={() => void switchWebAccount()}>
            {t("appLauncher.switchAccount")}
          </Button>
        </div>
      }
    >
      <p>{t("appLauncher.description", { appName })}</p>
      {"user" in state && (
        <p>
          {t("appLauncher.signedInAs", {
            account: state.user.email || state.user.nickname || state.user.uid,
          })}
        </p>
      )}
      {state.kind === "failed" && (
        <p role="alert" className={styles.failure}>
          {t("appLauncher.loadFailed")}
        </p>
      )}
    </MessagePage>
  );
}
