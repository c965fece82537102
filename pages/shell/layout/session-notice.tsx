/*
 * Watches the state of a session check and reacts to two of its values: a replaced session reloads
 * the page at the chat, and an ended one shows an offer to sign in. In a browser each sign of
 * attention asks for a new check, so the offer can go without being used. The offer keeps its own
 * text and whether it was closed.
 */
import { useEffect, useState } from "react";
import { isDesktopApp } from "#/pages/client/desktop";
import { onAttention } from "#/pages/client/page-signals";
import { routes } from "#/pages/client/routes";
import { Button } from "#/pages/kit/button";
import { IconButton } from "#/pages/kit/icon-button";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import type { SessionCheck } from "#/pages/session/session-check";
import { reloadAt } from "../sign-in/page-owner";
import styles from "./session-notice.module.css";

interface SessionNoticeProps {
  readonly sessionCheck: SessionCheck;
  /** Leaves the page as it is. */
  readonly signIn: () => Promise<void>;
}

/** Offers to sign in once the user's session has ended. */
export function SessionNotice({ sessionCheck, signIn }: SessionNoticeProps) {
  const session = useValue(sessionCheck.$.session$);
  useEffect(() => {
    if (session === "replaced") reloadAt(routes.chat);
  }, [session]);
  // In a browser they may have signed in again in another tab, or somebody else may have.
  useEffect(() => (isDesktopApp ? undefined : onAttention(() => void sessionCheck.check())), [sessionCheck]);
  // Leaving "ended" unmounts the offer and drops its state, so one that the user has closed shows
  // again when a session ends later.
  return session === "ended" && <SignInOffer signIn={signIn} />;
}

function SignInOffer({ signIn }: Pick<SessionNoticeProps, "signIn">) {
  const t = useTranslate();
  const [isOpen, setIsOpen] = useState(true);
  const [text, setText] = useState<"sessionEnded" | "sessionReturn" | "sessionFailed">("sessionEnded");

  function start(): void {
    // Set before the call, so that a new try replaces the text of a failed one. Success sets
    // nothing here, since the notice goes when the session is no longer "ended".
    setText("sessionReturn");
    signIn().catch((error: unknown) => {
      console.error("[session] signing in again failed", error);
      setText("sessionFailed");
    });
  }

  if (!isOpen) return null;
  return (
    <div role="status" className={styles.notice}>
      <i className="i-hugeicons:user-lock-01" aria-hidden />
      <span className={styles.text}>{t(`chatWeb.${text}`)}</span>
      <Button variant="primary" onClick={start}>
        {t("chatError.authRequired.primaryAction")}
      </Button>
      <IconButton label={t("close")} icon="i-hugeicons:cancel-01" onClick={() => setIsOpen(false)} />
    </div>
  );
}
