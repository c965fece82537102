/*
 * Turns the error text of a reply into a notice with something to do about it. The text is
 * classified once, at the top, and the cards below work from the result alone. Missing credits get
 * a card that follows the balance and turns into good news; any other error gets one that may
 * offer signing in or copying the diagnostics.
 */
import { formatCredits } from "#/pages/account/credit-formats";
import { AddCreditsButton } from "#/pages/account/purchase/add-credits-button";
import { useCreditBalance } from "#/pages/account/use-credit-balance";
import { Button } from "#/pages/kit/button";
import { Note } from "#/pages/kit/note";
import { useCopy } from "#/pages/kit/use-copy";
import { useTranslate } from "#/pages/kit/use-translate";
import { TextLines } from "#/pages/preview/plain-text";
import type { ErrorBubble } from "./bubble";
import { type ChatErrorInfo, classifyChatError } from "./chat-error";
import { useMessageContext } from "./message-context";
import styles from "./error-card.module.css";

/**
 * From the severity of an error to the tone of a Note; only "destructive" has another name there.
 */
const tones = { info: "info", warning: "warning", destructive: "danger" } as const;

/** Why there is no answer, or no whole one, and what to do about it. */
export function ErrorCard({ errorText }: Pick<ErrorBubble, "errorText">) {
  // The two cases are components of their own, so the balance hook runs only for a payment error;
  // a hook can't be called conditionally within one component.
  const error = classifyChatError(errorText);
  return error.kind === "payment_required" ? <CreditsCard error={error} /> : <FailureCard error={error} />;
}

/** Notices by itself when there are credits again. */
function CreditsCard({ error }: { readonly error: ChatErrorInfo }) {
  const t = useTranslate();
  const { viewUsage } = useMessageContext();
  const { total, isUpToDate } = useCreditBalance({ always: true });
  // What was known before may be what the reply has used up.
  if (isUpToDate && total && Number(total.currentCredit) > 0) {
    // A balance of "0.5" is enough to get here. "0" is not, nor is text that is no number, since
    // NaN > 0 is false.
    return (
      <Note tone="success" title={t("chatError.paymentReturn.updatedTitle")}>
        {t("chatError.paymentReturn.updatedDescription")}
        <div className={styles.more}>
          {t("chatError.paymentDialog.currentCredits")}{" "}
          <strong>
            {t("chatError.paymentDialog.credits", { count: formatCredits(total.currentCredit) })}
          </strong>
        </div>
      </Note>
    );
  }
  // Also what shows while the balance is missing or not yet up to date.
  return (
    <Note tone={tones[error.severity]} title={t(error.titleKey)}>
      {t(error.descriptionKey)}
      <div className={styles.more}>
        <AddCreditsButton onViewUsage={viewUsage} />
        <Button small icon="i-hugeicons:link-square-02" onClick={viewUsage}>
          {t("chatError.paymentRequired.secondaryAction")}
        </Button>
      </div>
    </Note>
  );
}

function FailureCard({ error }: { readonly error: ChatErrorInfo }) {
  const t = useTranslate();
  const copy = useCopy();
  const { signIn } = useMessageContext();
  // Only a missing descriptionText gives way to the translated description; an empty one would be
  // kept, because of the ?? below.
  const { severity, titleKey, descriptionKey, descriptionText, secondaryActionKey } = error;
  // Signing in is offered only where the message context has a signIn. The copy button takes the
  // diagnostics, not the text on display.
  return (
    <Note tone={tones[severity]} title={t(titleKey)}>
      <TextLines text={descriptionText ?? t(descriptionKey)} />
      <div className={styles.more}>
        {error.kind === "auth_required" && signIn && (
          <Button small onClick={signIn}>
            {t("chatError.authRequired.primaryAction")}
          </Button>
        )}
        {secondaryActionKey && (
          <Button small icon="i-hugeicons:copy-01" onClick={() => void copy(error.diagnostics)}>
            {t(secondaryActionKey)}
          </Button>
        )}
      </div>
    </Note>
  );
}
