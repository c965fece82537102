import { useEffect, useState } from "react";
import {
  fetchAllAvailableBalance,
  hasAvailableCredits,
  summarizeBalance,
} from "#/pages/account/credit-balance";
import { formatCredits } from "#/pages/account/format-credits";
import { Button } from "#/pages/kit/button";
import { Note } from "#/pages/kit/note";
import { useCopy } from "#/pages/kit/use-copy";
import { useTranslate } from "#/pages/kit/use-translate";
import type { ErrorBubble } from "./bubble";
import { classifyChatError } from "./chat-error";
import styles from "./error-card.module.css";
import { useMessageContext } from "./message-context";

const tones = { info: "info", warning: "warning", destructive: "danger" } as const;

/** Why there is no answer, or no whole one, and what to do about it. */
export function ErrorCard({ bubble: { errorText } }: { readonly bubble: ErrorBubble }) {
  const t = useTranslate();
  const copy = useCopy();
  const { viewUsage, signIn } = useMessageContext();
  const error = classifyChatError(errorText);
  const needsCredits = error.kind === "payment_required";
  const credits = useNewCredits(needsCredits);

  if (credits !== undefined) {
    return (
      <Note tone="success" title={t("chatError.paymentReturn.updatedTitle")}>
        {t("chatError.paymentReturn.updatedDescription")}
        <div className={styles.more}>
          {t("chatError.paymentDialog.currentCredits")}{" "}
          <strong>{t("chatError.paymentDialog.credits", { count: credits })}</strong>
        </div>
      </Note>
    );
  }
  const { severity, titleKey, descriptionKey, descriptionText, secondaryActionKey } = error;
  return (
    <Note tone={tones[severity]} title={t(titleKey)}>
      {descriptionText ?? t(descriptionKey)}
      <div className={styles.more}>
        {/* As long as credits can't be bought here, the page of the account's usage leads there. */}
        {needsCredits && (
          <Button small onClick={viewUsage}>
            {t("chatError.paymentRequired.primaryAction")}
          </Button>
        )}
        {error.kind === "auth_required" && signIn && (
          <Button small onClick={signIn}>
            {t("chatError.authRequired.primaryAction")}
          </Button>
        )}
        {secondaryActionKey && (
          <Button
            small
            icon={needsCredits ? "i-hugeicons:link-square-02" : "i-hugeicons:copy-01"}
            onClick={() => (needsCredits ? viewUsage() : void copy(error.diagnostics))}
          >
            {t(secondaryActionKey)}
          </Button>
        )}
      </div>
    </Note>
  );
}

/** The account's credits, if it has some again since a reply has failed for want of them. */
function useNewCredits(isNeeded: boolean): string | undefined {
  const [credits, setCredits] = useState<string>();
  useEffect(() => {
    if (!isNeeded) return;
    let isCurrent = true;
    fetchAllAvailableBalance().then(
      (balance) => {
        if (!isCurrent || !hasAvailableCredits(balance)) return;
        setCredits(formatCredits(summarizeBalance(balance).total.currentCredit));
      },
      (error: unknown) => console.warn("[ErrorCard] the credit balance can't be read", error),
    );
    return () => {
      isCurrent = false;
    };
  }, [isNeeded]);
  return isNeeded ? credits : undefined;
}
