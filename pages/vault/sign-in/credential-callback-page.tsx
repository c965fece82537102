/*
 * Completes a sign-in from the two query parameters the browser arrives with. They are read once
 * into state, the address is then replaced by the bare route, and an effect sends them to
 * `vaultService.finishSignIn`, whose result sets `outcome` and thereby what is drawn. Success
 * closes the window after a pause; a failure that may pass offers a retry.
 */
import { useEffect, useState } from "react";
import { useNavigate, useSearchParams } from "react-router";
import type { SignInReturn } from "#/contracts/vault";
import { failureText } from "#/pages/client/failure-text";
import { mayPass } from "#/pages/client/request";
import { routes } from "#/pages/client/routes";
import { Button } from "#/pages/kit/button";
import { EmptyState } from "#/pages/kit/empty-state";
import { useTranslate } from "#/pages/kit/use-translate";
import { vaultService } from "../vault-service";

type Outcome =
  | { readonly kind: "running" }
  | { readonly kind: "succeeded" }
  | { readonly kind: "failed"; readonly error: unknown };

const closeAfterMs = 2000;

/** Where a sign-in with another service ends: in a window of its own, or in the browser. */
export function PageCredentialCallback() {
  const t = useTranslate();
  const navigate = useNavigate();
  const [query] = useSearchParams();
  // Kept in state because the navigation below drops the query, and a value read anew on each
  // render would then be lost. Its identity also stays the same, so a mere render doesn't send it
  // again.
  const [answer] = useState(() => readAnswer(query));
  const [outcome, setOutcome] = useState<Outcome>({ kind: "running" });
  const [tries, setTries] = useState(1);

  // What finishes the sign-in is for nobody who sees the address or the history later.
  useEffect(() => void navigate(routes.credentialCallback, { replace: true }), [navigate]);

  useEffect(() => {
    if (!answer) return;
    vaultService.finishSignIn(answer).then(
      () => setOutcome({ kind: "succeeded" }),
      (error: unknown) => setOutcome({ kind: "failed", error }),
    );
  }, [answer, tries]);

  // Counting up `tries` is what makes the effect above send the same answer again.
  const retry = () => {
    setOutcome({ kind: "running" });
    setTries(tries + 1);
  };

  const isDone = outcome.kind === "succeeded";
  // Browsers let a script close windows that a script opened, so in an ordinary tab the finished
  // message may simply stay.
  useEffect(() => {
    if (!isDone) return undefined;
    const timer = setTimeout(() => close(), closeAfterMs);
    return () => clearTimeout(timer);
  }, [isDone]);

  if (!answer) return <EmptyState icon="i-hugeicons:alert-02" title={t("vault.sign-in-incomplete")} />;
  switch (outcome.kind) {
    case "running":
      return <EmptyState icon="i-hugeicons:loading-03 is-spinning" title={t("vault.sign-in-finishing")} />;
    case "succeeded":
      return <EmptyState icon="i-hugeicons:checkmark-circle-02" title={t("vault.sign-in-finished")} />;
    case "failed": {
      const canRetry = mayPass(outcome.error);
      const reason = canRetry ? failureText(outcome.error, t) : t("vault.sign-in-over");
      return (
        <EmptyState
          icon="i-hugeicons:alert-02"
          title={`${t("vault.sign-in-failed")}\u00a0${reason}`}
          action={canRetry && <Button onClick={retry}>{t("retry")}</Button>}
        />
      );
    }
  }
}

/**
 * An absent or empty parameter makes the whole answer undefined: nothing is sent, and the page
 * says the sign-in is incomplete.
 */
function readAnswer(query: URLSearchParams): SignInReturn | undefined {
  const [sessionID, authToken] = [query.get("sessionID"), query.get("authToken")];
  return sessionID && authToken ? { sessionID, authToken } : undefined;
}
