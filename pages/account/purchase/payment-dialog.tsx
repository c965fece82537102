/*
 * Leads someone without credits through a top-up: choose a pack, open the checkout, and notice
 * when the balance has risen. The owner holds the chosen pack and decides about closing; this
 * keeps how far the checkout is and what the balance was when it opened. On the desktop a second
 * dialog asks whether the payment is done, while in the browser the balance alone decides. Either
 * way, a balance above the remembered one calls onCreditsAvailable.
 */
import { useEffect, useState } from "react";
import { isDesktopApp } from "#/pages/client/desktop";
import { Button } from "#/pages/kit/button";
import { Dialog } from "#/pages/kit/dialog";
import { RadioGroup } from "#/pages/kit/fields/radio-group";
import { useLayoutOutletContext } from "#/pages/kit/layout-outlet-context";
import { Note } from "#/pages/kit/note";
import { useTranslate } from "#/pages/kit/use-translate";
import { useWebStore } from "#/pages/session/web-store-provider";
import { creditBalanceStoreOf } from "../credit-balance-store";
import { formatCredits } from "../credit-formats";
import { useCreditBalance } from "../use-credit-balance";
import { fetchTopUpUrl, openPurchaseUrl } from "./checkout";
import { markPaymentRecoveryPending } from "./payment-recovery";
import { type TopUpPack, topUpPacks } from "./top-up-packs";
import styles from "./payment-dialog.module.css";

interface PaymentDialogProps {
  readonly pack: TopUpPack;
  readonly onChoose: (pack: TopUpPack) => void;
  readonly onClose: () => void;
  /** Credits have arrived that weren't there when the checkout opened. */
  readonly onCreditsAvailable: (credits: string) => void;
  readonly onViewUsage: () => void;
}

/** How far the purchase is. In the browser's own tab nobody asks whether it is done: the balance tells. */
type Checkout = "none" | "opening" | "failed" | "open" | "unpaid";

/** Sells credits to whom the chat has stopped for want of them. */
export function PaymentDialog(props: PaymentDialogProps) {
  const { pack, onChoose, onClose, onCreditsAvailable, onViewUsage } = props;
  const t = useTranslate();
  const openExternal = useLayoutOutletContext()?.openExternal;
  // Kept beside the hook for pay, which needs the balance as it is after waiting and not as it was
  // in the render that was clicked.
  const { state$ } = creditBalanceStoreOf(useWebStore()).$;
  const { total, status, refresh } = useCreditBalance({ always: true });
  const [checkout, setCheckout] = useState<Checkout>("none");
  // Infinity until a checkout has opened, so that no balance counts as an arrival: 23 > Infinity
  // is false. With 3 remembered, a later 23 gives 23 > 3, and the purchase is done.
  const [creditsBefore, setCreditsBefore] = useState(Infinity);
  // A missing balance counts as 0 here; the text below tells unknown from zero by looking at total
  // itself.
  const credits = Number(total?.currentCredit ?? 0);

  const haveArrived = credits > creditsBefore;
  // An effect, since onCreditsAvailable changes the owner's state, which mustn't happen during
  // rendering. It fires again for another amount or a new callback, so it relies on the owner
  // unmounting the dialog at the first call.
  useEffect(() => {
    if (haveArrived) onCreditsAvailable(formatCredits(credits));
  }, [haveArrived, credits, onCreditsAvailable]);

  async function pay(): Promise<void> {
    setCheckout("opening");
    // Whoever pays at once may not have been told yet what they have.
    const known = refresh({ force: true });
    try {
      // On the desktop no return address is passed, so fetchTopUpUrl leaves out the redirect, and
      // ReturnConfirmation asks instead.
      const url = await fetchTopUpUrl(pack.priceCode, isDesktopApp ? undefined : location.href);
      // Comes after the address, so a failed request leaves no mark, and before the opening, so
      // that the mark is set by the time the payment page shows.
      markPaymentRecoveryPending();
      await openPurchaseUrl(url, openExternal);
      setCheckout(isDesktopApp ? "open" : "none");
      // The refresh has run beside the checkout. Waiting for it only now doesn't delay the
      // opening, yet keeps the balance remembered below from being an outdated or missing one.
      await known;
      setCreditsBefore(Number(state$.peek().total?.currentCredit ?? 0));
    } catch (error) {
      console.error("Failed to get top-up URL:", error);
      setCheckout("failed");
    }
  }

  async function checkPayment(): Promise<void> {
    // If this brings more credits, the effect above reports them and the owner can close
    // everything; "unpaid" is for when it doesn't.
    await refresh({ force: true });
    setCheckout("unpaid"); // or else the dialog is closed by now
  }

  // The radio group deals in price codes, so the chosen code is looked up among the packs again;
  // an unknown one keeps the present pack.
  return (
    <Dialog
      title={t("chatError.paymentDialog.title")}
      icon="i-hugeicons:alert-02"
      isWarning
      onClose={onClose}
      actions={
        <>
          <Button className={styles.usage} icon="i-hugeicons:link-square-02" onClick={onViewUsage}>
            {t("chatError.paymentDialog.viewUsage")}
          </Button>
          <Button variant="quiet" onClick={onClose}>
            {t("chatError.paymentDialog.later")}
          </Button>
          <Button
            variant="primary"
            icon="i-hugeicons:credit-card"
            busy={checkout === "opening"}
            onClick={() => void pay()}
          >
            {t("chatError.paymentDialog.confirmTopUp", { amount: `$${pack.dollars}` })}
          </Button>
        </>
      }
    >
      <div className={styles.content}>
        <p>{t("chatError.paymentDialog.description")}</p>
        <p className={styles.balance}>
          {t("chatError.paymentDialog.currentCredits")}
          <strong>
            {total
              ? formatCredits(total.currentCredit)
              : status === "loading" || status === "idle"
                ? t("chatError.paymentDialog.loading")
                : t("chatError.paymentDialog.creditsUnavailable")}
          </strong>
        </p>
        <RadioGroup
          aria-label={t("chatError.paymentDialog.topupOptions")}
          value={pack.priceCode}
          options={topUpPacks.map(({ priceCode, dollars, use }) => ({
            value: priceCode,
            label: `$${dollars}`,
            hint: `${t("chatError.paymentDialog.credits", { count: formatCredits(dollars) })} · ${t(use)}`,
          }))}
          onChange={(code) => onChoose(topUpPacks.find(({ priceCode }) => priceCode === code) ?? pack)}
        />
        {checkout === "failed" && (
          <Note tone="danger" title={t("chatError.paymentDialog.openFailedTitle")}>
            {t("chatError.paymentDialog.openFailedDescription")}
          </Note>
        )}
        {checkout === "unpaid" && (
          <Note
            tone="warning"
            title={t("chatError.paymentReturn.notDetectedTitle")}
            action={
              <Button small busy={status === "loading"} onClick={() => void refresh({ force: true })}>
                {t("chatError.paymentReturn.refreshBalance")}
              </Button>
            }
          >
            {t("chatError.paymentReturn.notDetectedDescription")}
          </Note>
        )}
      </div>
      {checkout === "open" && (
        <ReturnConfirmation onCompleted={checkPayment} onClose={() => setCheckout("none")} />
      )}
    </Dialog>
  );
}

interface ReturnConfirmationProps {
  readonly onCompleted: () => Promise<void>;
  readonly onClose: () => void;
}

function ReturnConfirmation({ onCompleted, onClose }: ReturnConfirmationProps) {
  const t = useTranslate();
  // Isn't set back: checkPayment ends by leaving "open", which unmounts this dialog.
  const [isChecking, setIsChecking] = useState(false);
  return (
    <Dialog
      title={t("chatError.paymentReturn.title")}
      width={400}
      onClose={onClose}
      actions={
        <>
          <Button onClick={onClose}>{t("chatError.paymentReturn.later")}</Button>
          <Button
            variant="primary"
            busy={isChecking}
            onClick={() => {
              setIsChecking(true);
              void onCompleted();
            }}
          >
            {t("chatError.paymentReturn.completed")}
          </Button>
        </>
      }
    >
      {t("chatError.paymentReturn.description")}
    </Dialog>
  );
}
