/*
 * Shows the first few balance lots as rows with bars, and all of them in a dialog once the user
 * asks for more. Both lists come from the same sorted array and the same row component, so the
 * dialog begins with the rows already seen.
 */
import { type ReactNode, useState } from "react";
import { Button } from "#/pages/kit/button";
import { Dialog } from "#/pages/kit/dialog";
import { EmptyState } from "#/pages/kit/empty-state";
import { useTranslate } from "#/pages/kit/use-translate";
import type { BalanceLot } from "../credit-balance";
import { formatCreditAmount } from "../credit-formats";
import { formatExpiryDate } from "../date-formats";
import { AmountRow } from "./amount-row";
import { balanceSourceLabel } from "./charge-labels";
import { sortBalanceLots, toCreditNumber } from "./usage-figures";
import styles from "./amount-row.module.css";

const visibleBalanceLotCount = 3;

interface BalanceLotListProps {
  readonly lots: readonly BalanceLot[];
  readonly emptyAction: ReactNode;
}

/** Where the credits come from: the most important sources, and the others in a dialog. */
export function BalanceLotList({ lots, emptyAction }: BalanceLotListProps) {
  const t = useTranslate();
  const [showsAll, setShowsAll] = useState(false);
  const sorted = sortBalanceLots(lots);
  // With 5 lots this is 2 and the footer appears; with 2 lots it is -1 and there is none.
  const hidden = lots.length - visibleBalanceLotCount;
  // Returns only after the hooks above, since React needs them called in the same order on each
  // render, also when the lots change from none to some.
  if (lots.length === 0) return <EmptyState title={t("billing.emptyBalanceLots")} action={emptyAction} />;
  return (
    <>
      <BalanceLotRows lots={sorted.slice(0, visibleBalanceLotCount)} />
      {hidden > 0 && (
        <footer className={styles.more}>
          <span className={styles.detail}>{t("billing.hiddenBalanceLots", { count: hidden })}</span>
          <Button small onClick={() => setShowsAll(true)}>
            {t("billing.viewAllBalanceLots")}
          </Button>
        </footer>
      )}
      {showsAll && (
        <Dialog title={t("billing.allBalanceLotsTitle")} onClose={() => setShowsAll(false)}>
          <p className={styles.count}>{t("billing.allBalanceLotsDescription", { count: lots.length })}</p>
          <BalanceLotRows lots={sorted} />
        </Dialog>
      )}
    </>
  );
}

function BalanceLotRows({ lots }: { readonly lots: readonly BalanceLot[] }) {
  const t = useTranslate();
  return (
    <ul className={styles.list}>
      {lots.map(({ id, sourceType, expiresAt, ...lot }) => {
        const current = toCreditNumber(lot.currentCredit);
        const granted = toCreditNumber(lot.originalCredit);
        // Keeps the division below from a grant of 0 and gives spent lots an empty bar. What is
        // left shows at least 2 percent: 3 of 1000 would be 0.3 and is drawn as 2, while 250 of
        // 1000 stays 25.
        const isLeft = current > 0 && granted > 0;
        return (
          <AmountRow
            key={id}
            name={balanceSourceLabel(sourceType, t)}
            detail={
              expiresAt
                ? t("billing.expiresAt", { date: formatExpiryDate(expiresAt) })
                : t("billing.neverExpires")
            }
            percent={isLeft ? Math.max((current / granted) * 100, 2) : 0}
            amount={formatCreditAmount(current)}
            amountDetail={formatCreditAmount(granted)}
          />
        );
      })}
    </ul>
  );
}
