import { useEffect } from "react";
import { useLocation, useNavigate } from "react-router";
import { creditBalanceStoreOf } from "#/pages/account/credit-balance-store";
import { activeAiPlans, planDisplayName } from "#/pages/account/plans";
import { makeBackToChatState, routes } from "#/pages/client/routes";
import { IconButton } from "#/pages/kit/icon-button";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { useWebStore } from "#/pages/session/web-store-provider";
import { compactCreditAmount } from "./compact-credit-amount";
import styles from "./credit-balance-chip.module.css";

/** The credits that are left. Leads to how they are used. */
export function CreditBalanceChip() {
  const t = useTranslate();
  const balance = creditBalanceStoreOf(useWebStore());
  const { total, subscription, status, error } = useValue(balance.$.state$);
  const navigate = useNavigate();
  const location = useLocation();

  useEffect(() => {
    const refresh = () => void balance.refresh();
    const refreshIfSeen = () => {
      if (document.visibilityState === "visible") refresh();
    };
    refresh();
    addEventListener("focus", refresh);
    document.addEventListener("visibilitychange", refreshIfSeen);
    return () => {
      removeEventListener("focus", refresh);
      document.removeEventListener("visibilitychange", refreshIfSeen);
    };
  }, [balance]);

  const missing = error || status === "error" ? "--" : "...";
  const amount = total ? compactCreditAmount(total.currentCredit) : missing;
  const plan = subscription ? planDisplayName(activeAiPlans(subscription)[0], t) : "...";
  const credits = t("credit-usage.credits");
  return (
    <IconButton
      icon="i-hugeicons:credit-card"
      label={`${credits} ${amount} - ${plan}`}
      onClick={() => void navigate(routes.billing, { state: makeBackToChatState(location) })}
    >
      <span className={styles.amount}>{amount}</span> {credits}
    </IconButton>
  );
}
