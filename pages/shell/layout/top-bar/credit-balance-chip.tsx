/*
 * Turns the credit balance into a button with the amount, and puts the plan's name into its label.
 * A press opens the purchase dialog, which exists only while it is open and can lead on to the
 * billing page. What isn't known yet shows as "...", and what can't be had as "--".
 */
import { useState } from "react";
import { useLocation, useNavigate } from "react-router";
import { compactCreditAmount } from "#/pages/account/credit-formats";
import { CreditPurchaseModal } from "#/pages/account/purchase/credit-purchase-modal";
import { activeAiPlans, planDisplayName } from "#/pages/account/purchase/plans";
import { useCreditBalance } from "#/pages/account/use-credit-balance";
import { makeBackToChatState, routes } from "#/pages/client/routes";
import { IconButton } from "#/pages/kit/icon-button";
import { useTranslate } from "#/pages/kit/use-translate";
import styles from "./credit-balance-chip.module.css";

/** The credits that are left. Leads to more of them, and to how they are used. */
export function CreditBalanceChip() {
  const t = useTranslate();
  const { total, subscription, status, error } = useCreditBalance();
  const navigate = useNavigate();
  const location = useLocation();
  const [isBuying, setIsBuying] = useState(false);

  // Used only without a total. An amount that is there stays on show even when there is an error
  // beside it.
  const missing = error || status === "error" ? "--" : "...";
  const amount = total ? compactCreditAmount(total.currentCredit) : missing;
  // Unlike the amount, a plan can be missing once all is loaded, so "ready" without a subscription
  // gives "--" as well. Only the first active plan is named.
  const missingPlan = status === "ready" || status === "error" ? "--" : "...";
  const plan = subscription ? planDisplayName(activeAiPlans(subscription)[0], t) : missingPlan;
  const credits = t("credit-usage.credits");
  return (
    <>
      <IconButton
        icon="i-hugeicons:credit-card"
        label={`${credits} ${amount} - ${plan}`}
        onClick={() => setIsBuying(true)}
      >
        <span className={styles.value}>
          {credits} <span className={styles.amount}>{amount}</span>
        </span>
      </IconButton>
      {isBuying && (
        <CreditPurchaseModal
          onClose={() => setIsBuying(false)}
          onViewUsage={() => void navigate(routes.billing, { state: makeBackToChatState(location) })}
        />
      )}
    </>
  );
}
