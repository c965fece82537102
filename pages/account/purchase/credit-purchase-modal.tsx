/*
 * Puts the balance, the current plan, the plan cards and the top-up cards into one dialog. Its own
 * figures, the error and the scheduled changes come from useCreditBalance; the plan cards read the
 * credit balance store themselves and get nothing as props. Since paying happens outside, the
 * modal asks for fresh figures whenever it is closed.
 */
import { Button } from "#/pages/kit/button";
import { Dialog } from "#/pages/kit/dialog";
import { Note } from "#/pages/kit/note";
import { useTranslate } from "#/pages/kit/use-translate";
import { formatCredits } from "../credit-formats";
import { useCreditBalance } from "../use-credit-balance";
import { isBilledByAppStore } from "./plan-action";
import { PlanCards } from "./plan-cards";
import { activeAiPlans, planDisplayName } from "./plans";
import { scheduleNotices } from "./schedule-notices";
import { TopUpCards } from "./top-up-cards";
import styles from "./credit-purchase-modal.module.css";

interface CreditPurchaseModalProps {
  readonly onClose: () => void;
  /** Absent where one sees the usage already. */
  readonly onViewUsage?: () => void;
}

/** Offers credits, by the month and at once. They are paid in the browser; what it says here follows by itself. */
export function CreditPurchaseModal({ onClose, onViewUsage }: CreditPurchaseModalProps) {
  const t = useTranslate();
  const { total, subscription, schedules, status, error, refresh } = useCreditBalance({
    always: true,
    includeSchedules: true,
  });
  // "idle" counts as loading: before the first request nothing is known yet, and the failure note
  // would come too early.
  const isLoading = status === "loading" || status === "idle";
  // Stands in the place of absent figures: "..." while they may still come, "--" once the loading
  // is over without them.
  const missing = isLoading ? "..." : "--";

  function close(): void {
    onClose();
    // Forced, since a payment may have been made in the browser while this stood open. It isn't
    // awaited, so closing doesn't wait for the network.
    void refresh({ force: true });
  }

  // The failure note appears for an error, and also when loading has ended without a subscription
  // though no error was given. The plan shown is the first that activeAiPlans finds; if it finds
  // none, planDisplayName gets undefined and says that there is no subscription.
  return (
    <Dialog
      title={t("billing.purchaseDialog.title")}
      icon="i-hugeicons:credit-card"
      width={720}
      extra={
        onViewUsage && (
          <Button
            small
            onClick={() => {
              // Goes through close and not onClose alone, so leaving for the usage refreshes the
              // balance too.
              close();
              onViewUsage();
            }}
          >
            {t("billing.purchaseDialog.viewDetails")}
          </Button>
        )
      }
      onClose={close}
    >
      <div className={styles.content}>
        <p className={styles.quiet}>{t("billing.purchaseDialog.description")}</p>
        <dl className={styles.account}>
          <div>
            <dt>{t("billing.purchaseDialog.currentCredits")}</dt>
            <dd>{total ? formatCredits(total.currentCredit) : missing}</dd>
          </div>
          <div>
            <dt>{t("billing.purchaseDialog.currentPlan")}</dt>
            <dd>{subscription ? planDisplayName(activeAiPlans(subscription)[0], t) : missing}</dd>
          </div>
        </dl>
        {(!!error || (!subscription && !isLoading)) && (
          <Note
            tone="danger"
            action={
              <Button
                small
                busy={isLoading}
                onClick={() => void refresh({ force: true, includeSchedules: true })}
              >
                {t("billing.refresh")}
              </Button>
            }
          >
            {t("billing.purchaseDialog.loadFailed")}
          </Note>
        )}
        <section className={styles.section}>
          <h3>{t("billing.purchaseDialog.subscriptionTitle")}</h3>
          <p className={styles.quiet}>{t("billing.purchaseDialog.subscriptionDescription")}</p>
          {subscription && isBilledByAppStore(subscription) && (
            <Note tone="warning" title={t("billing.subscriptions.appleStoreWarningTitle")}>
              {t("billing.subscriptions.appleStoreWarning")}
            </Note>
          )}
          {scheduleNotices(schedules, t).map(({ title, description }) => (
            <Note key={description} tone="warning" title={title}>
              {description}
            </Note>
          ))}
          <PlanCards />
        </section>
        <section className={styles.section}>
          <h3>{t("billing.purchaseDialog.topupTitle")}</h3>
          <p className={styles.quiet}>{t("billing.purchaseDialog.topupDescription")}</p>
          <TopUpCards />
        </section>
      </div>
    </Dialog>
  );
}
