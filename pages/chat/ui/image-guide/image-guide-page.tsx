/*
 * Shows a signed-in user the instructions with a session token, and asks a guest to sign in. The
 * token's state lives in a store reached through the web store; the page starts loading it in an
 * effect and draws again when `state$` changes. A failure and a missing sign-in share one note
 * above the panel. The panel gets a token only in the "ready" state, and its button for another
 * one calls the same store.
 */
import { useEffect } from "react";
import { failureText } from "#/pages/client/failure-text";
import { Button } from "#/pages/kit/button";
import { useLayoutOutletContext } from "#/pages/kit/layout-outlet-context";
import { Note } from "#/pages/kit/note";
import { OverlayScrollbar } from "#/pages/kit/theme/overlay-scrollbar";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { useWebStore } from "#/pages/session/web-store-provider";
import { chatStoreOf } from "../../data/chat-store-of";
import { sessionTokenStoreOf } from "../../data/session-token-store";
import { ImageGuideCodePanel } from "./image-guide-code-panel";
import styles from "./image-guide-page.module.css";

/** Lets the user's own agent, wherever it runs, use the service's skills. */
export function PageWebChatImageGuide() {
  const t = useTranslate();
  const webStore = useWebStore();
  const { isAuthenticated } = chatStoreOf(webStore);
  // Without a layout context this is undefined, and the sign-in button does nothing.
  const requireLogin = useLayoutOutletContext()?.requireLogin;
  const store = sessionTokenStoreOf(webStore);
  const state = useValue(store.$.state$);
  // Nothing is loaded for a guest; once a render finds the user signed in, the effect runs again.
  // It relies on getting the same store at each render, or it would load again each time.
  useEffect(() => {
    if (isAuthenticated) void store.load();
  }, [store, isAuthenticated]);
  // False unless the state is "failed". In the note, the text of a failure comes before the
  // request to sign in.
  const failure = state.kind === "failed" && failureText(state.error, t);

  return (
    <OverlayScrollbar className={styles.scroller}>
      <main className={styles.page}>
        <header>
          <h2 className={styles.title}>{t("chatWeb.imageGuide.title")}</h2>
          <p className={styles.subtitle}>{t("chatWeb.imageGuide.subtitle")}</p>
        </header>
        {(failure || !isAuthenticated) && (
          <Note
            tone="danger"
            title={t("chatWeb.imageGuide.fetchFailed")}
            action={
              !isAuthenticated && (
                <Button variant="primary" onClick={() => requireLogin?.()}>
                  {t("chatWeb.loginOnly")}
                </Button>
              )
            }
          >
            {failure || t("chatWeb.imageGuide.loginRequired")}
          </Note>
        )}
        <ImageGuideCodePanel
          sessionToken={state.kind === "ready" ? state.sessionToken : undefined}
          isLoading={state.kind === "loading"}
          onRegenerate={isAuthenticated ? () => void store.regenerate() : undefined}
        />
      </main>
    </OverlayScrollbar>
  );
}
