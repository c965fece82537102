import { Button } from "antd";
import { type ReactNode, useEffect, useState } from "react";
import {
  fetchAllAvailableBalance,
  hasAvailableCredits,
  summarizeBalance,
} from "#/pages/account/credit-balance";
import { formatCredits } from "#/pages/account/format-credits";
import { useCopy } from "#/pages/kit/use-copy";
import { useTranslate } from "#/pages/kit/use-translate";
import type { ErrorBubble } from "./bubble";
import { classifyChatError } from "./chat-error";
import styles from "./error-card.module.css";
import { useMessageSurroundings } from "./message-context";

/** Why there is no answer, or no whole one, and what to do about it. */
export function ErrorCard({ bubble: { errorText } }: { readonly bubble: ErrorBubble }) {
  const t = useTranslate();
  const copy = useCopy();
  const { viewUsage } = useMessageSurroundings();
  const error = classifyChatError(errorText);
  const needsCredits = error.kind === "payment_required";
  const credits = useNewCredits(needsCredits);

  if (credits !== undefined) {
    return (
      <Card
        tone="resolved"
        title={t("chatError.paymentReturn.updatedTitle")}
        description={t("chatError.paymentReturn.updatedDescription")}
      >
        <span>
          {t("chatError.paymentDialog.currentCredits")}{" "}
          <b>{t("chatError.paymentDialog.credits", { count: credits })}</b>
        </span>
      </Card>
    );
  }
  const { severity, titleKey, descriptionKey, descriptionText, secondaryActionKey } = error;
  return (
    <Card tone={severity} title={t(titleKey)} description={descriptionText ?? t(descriptionKey)}>
      {/* As long as credits can't be bought here, the page of the account's usage leads there. */}
      {needsCredits && <Button onClick={viewUsage}>{t("chatError.paymentRequired.primaryAction")}</Button>}
      {secondaryActionKey && (
        <Button onClick={() => (needsCredits ? viewUsage() : void copy(error.diagnostics))}>
          {t(secondaryActionKey)}
        </Button>
      )}
    </Card>
  );
}

interface CardProps {
  readonly tone: "resolved" | "info" | "warning" | "destructive";
  readonly title: string;
  readonly description: string;
  readonly children: ReactNode;
}

function Card({ tone, title, description, children }: CardProps) {
  return (
    <section className={styles.card} data-tone={tone} aria-live="polite">
      <i
        className={tone === "resolved" ? "i-hugeicons:checkmark-circle-02" : "i-hugeicons:alert-circle"}
        aria-hidden
      />
      <h4>{title}</h4>
      <p>{description}</p>
      <div className={styles.actions}>{children}</div>
    </section>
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
