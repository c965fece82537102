/*
 * Turns the failed ones among the given uploads into one alert with a single reason and shared
 * actions. A payment problem in any of them takes precedence over other errors, and adds ways to
 * get credits where usage can be viewed. Added credits trigger the same retry as the button.
 */
import { AddCreditsButton } from "#/pages/account/purchase/add-credits-button";
import { failureText } from "#/pages/client/failure-text";
import { detectPaymentRequired } from "#/pages/client/payment-required";
import type { Upload } from "#/pages/client/uploads/upload-queue";
import { Button } from "#/pages/kit/button";
import { useTranslate } from "#/pages/kit/use-translate";
import styles from "./upload-failure.module.css";

interface UploadFailureProps {
  readonly uploads: readonly Upload[];
  readonly onViewUsage: (() => void) | undefined;
  readonly onRetry: () => void;
  readonly onRemove: () => void;
}

/** Says why files could not be uploaded, and what can be done about it. */
export function UploadFailure({ uploads, onViewUsage, onRetry, onRemove }: UploadFailureProps) {
  const t = useTranslate();
  // Uploads in other states are dropped here, so the caller can pass its whole list, and with no
  // failure nothing is rendered.
  const failures = uploads.flatMap(({ state }) => (state.kind === "failed" ? state : []));
  if (failures.length === 0) return null;
  const isPaymentRequired = failures.some(({ error }) => detectPaymentRequired(error));
  // Only the first failure that carries an error is put into words. If none does, the general
  // description is shown. A payment problem hides this text, even if another file failed for a
  // different reason.
  const explained = failures.find(({ error }) => error !== undefined);
  return (
    <div role="alert" className={styles.failure}>
      <div className={styles.reason}>
        <strong>
          {t(
            isPaymentRequired
              ? "chat.sender.upload-payment-required-title"
              : "chat.sender.upload-failed-title",
          )}
        </strong>
        <p>
          {isPaymentRequired
            ? t("chat.sender.upload-payment-required-description")
            : explained
              ? failureText(explained.error, t)
              : t("chat.sender.upload-failed-description")}
        </p>
      </div>
      <div className={styles.actions}>
        {isPaymentRequired && onViewUsage && (
          <>
            <AddCreditsButton variant="primary" onViewUsage={onViewUsage} onAdded={onRetry} />
            <Button small onClick={onViewUsage}>
              {t("chatError.paymentRequired.secondaryAction")}
            </Button>
          </>
        )}
        <Button small onClick={onRetry}>
          {t("chat.sender.retry-upload")}
        </Button>
        <Button small onClick={onRemove}>
          {t("chat.sender.remove-failed")}
        </Button>
      </div>
    </div>
  );
}
