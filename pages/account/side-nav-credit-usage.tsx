/*
 * Draws a button with a bar for the share of credits left and the amounts left and used, all
 * worked out from the total that `useCreditBalance` gives. A click goes to the billing page and
 * takes along the state that leads back to the chat. A total that is known stays on show even if a
 * later look fails; the dashes appear only when there is an error and no total.
 */
import { useLocation, useNavigate } from "react-router";
import { makeBackToChatState, routes } from "#/pages/client/routes";
import { ProgressBar } from "#/pages/kit/progress-bar";
import { useTranslate } from "#/pages/kit/use-translate";
import { compactCreditAmount } from "./credit-formats";
import { useCreditBalance } from "./use-credit-balance";
import styles from "./side-nav-credit-usage.module.css";

/** The credits that are left and used, on pages whose top bar doesn't show them. Leads to what they went to. */
export function SideNavCreditUsage() {
  const t = useTranslate();
  const navigate = useNavigate();
  const location = useLocation();
  const { total, error } = useCreditBalance();
  // Zero stands in while the total isn't known. It reaches only the bar, since the amounts are
  // shown just when there is a total.
  const granted = Number(total?.originalCredit ?? 0);
  const left = Number(total?.currentCredit ?? 0);
  // Rounded down, so that 999 left of 1000 gives 99 and the bar isn't full once something is used.
  // More left than granted stops at 100, a negative rest at 0, and a grant of zero skips the
  // division.
  const percent = granted > 0 ? Math.min(Math.max(Math.floor((left / granted) * 100), 0), 100) : 0;
  return (
    <button
      type="button"
      className={styles.usage}
      onClick={() => void navigate(routes.billing, { state: makeBackToChatState(location) })}
    >
      <span className={styles.row}>
        {t("credit-usage.credits")}
        <i className="i-hugeicons:link-square-02" aria-hidden />
      </span>
      <ProgressBar label={t("credit-usage.left")} percent={percent} />
      <span className={styles.row}>
        {total ? (
          <>
            <span>
              <strong>{compactCreditAmount(left)}</strong> {t("credit-usage.left")}
            </span>
            <span>
              <strong>{compactCreditAmount(Math.max(granted - left, 0))}</strong> {t("credit-usage.used")}
            </span>
          </>
        ) : (
          <span>{error ? "--" : t("credit-usage.loading")}</span>
        )}
      </span>
    </button>
  );
}
