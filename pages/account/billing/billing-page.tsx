/*
 * Lays out the account's billing: a choice of period, buttons to refresh and to buy credits, and
 * the figures. Usage comes from a store and the balance from a hook, so either can fail while the
 * other has something to show. The page joins their errors and decides between a full failure view
 * and a note above the figures. Usage is loaded on mount, when pageSignals reports a return, on a
 * change of period, and after the purchase dialog closes.
 */
import { useEffect, useState } from "react";
import { failureText } from "#/pages/client/failure-text";
import { pageSignals } from "#/pages/client/page-signals";
import { BackToChat } from "#/pages/kit/back-to-chat";
import { Button } from "#/pages/kit/button";
import { Choice } from "#/pages/kit/fields/choice";
import { LoadFailure } from "#/pages/kit/load-failure";
import { Note } from "#/pages/kit/note";
import { OverlayScrollbar } from "#/pages/kit/theme/overlay-scrollbar";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { useWebStore } from "#/pages/session/web-store-provider";
import { CreditPurchaseModal } from "../purchase/credit-purchase-modal";
import { useCreditBalance } from "../use-credit-balance";
import { BillingFigures } from "./billing-figures";
import { billingPeriodDays, usageStoreOf } from "./usage-store";
import styles from "./billing-page.module.css";

/** What the account has, and what it went to. */
export function PageBilling() {
  const t = useTranslate();
  const store = usageStoreOf(useWebStore());
  const { period, usage, isLoading, error: usageError } = useValue(store.$.state$);
  // As new as the charges that stand beside it.
  const balance = useCreditBalance({ always: true });
  const [isBuying, setIsBuying] = useState(false);

  // load() gets no period, so a return repeats the one chosen last. The result of onReturn is
  // handed to React as the effect's cleanup.
  useEffect(() => {
    void store.load();
    return pageSignals.onReturn(() => void store.load());
  }, [store]);

  // Without force, a balance loaded less than a minute ago could stand as it is. Usage has no such
  // limit and is asked for on each call.
  function refresh(): void {
    void store.load();
    void balance.refresh({ force: true });
  }

  // If both failed, the reason from the usage is the one shown.
  const error = usageError ?? balance.error;
  // One loaded part is enough to keep the figures on screen. Logs count even when the list is
  // empty, since an empty array is truthy.
  const isAnythingKnown = balance.total ?? usage?.spend ?? usage?.metering ?? usage?.logs;
  return (
    <OverlayScrollbar className={styles.scroller}>
      <main className={styles.page}>
        <div className={styles.head}>
          <BackToChat>{t("billing.subtitle")}</BackToChat>
          <div className={styles.actions}>
            <Choice
              aria-label={t("billing.period")}
              value={`${period}` as const}
              options={billingPeriodDays.map((days) => ({
                value: `${days}` as const,
                label: t(`billing.period${days}`),
              }))}
              onChange={(days) => void store.load(days === "7" ? 7 : 30)}
            />
            <Button icon="i-hugeicons:refresh" busy={isLoading} onClick={refresh}>
              {t("billing.refresh")}
            </Button>
            <Button variant="primary" icon="i-hugeicons:credit-card" onClick={() => setIsBuying(true)}>
              {t("billing.purchaseCredits")}
            </Button>
          </div>
        </div>
        {!!error && !isAnythingKnown ? (
          <LoadFailure
            title={t("billing.purchaseDialog.loadFailed")}
            error={error}
            action={t("billing.refresh")}
            onRetry={refresh}
          />
        ) : (
          <>
            {!!error && (
              <Note tone="danger" title={t("billing.purchaseDialog.loadFailed")}>
                {failureText(error, t)}
              </Note>
            )}
            <BillingFigures usage={usage} balance={balance} onBuy={() => setIsBuying(true)} />
          </>
        )}
      </main>
      {isBuying && (
        <CreditPurchaseModal
          onClose={() => {
            setIsBuying(false);
            // The handler isn't told whether anything was bought, so each close loads the usage
            // again.
            void store.load();
          }}
        />
      )}
    </OverlayScrollbar>
  );
}
