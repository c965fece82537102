/*
 * Renders charges as a table, or an empty state when there are none. newestRecords sorts a copy by
 * time and keeps at most 20, so older charges are left out. Each row gets its badge from
 * billingCategoryOf and its wording from the label helpers, while toCreditNumber turns an amount
 * that is no finite number into 0.
 */
import { Badge } from "#/pages/kit/badge";
import { EmptyState } from "#/pages/kit/empty-state";
import { useTranslate } from "#/pages/kit/use-translate";
import { formatCreditAmount } from "../credit-formats";
import { formatChargeTime } from "../date-formats";
import { billingSourceLabel, recordSubjectLabel } from "./charge-labels";
import { billingCategoryOf, type Charge, newestRecords, toCreditNumber } from "./usage-figures";
import styles from "./billing-records-table.module.css";

/** The newest charges. */
export function BillingRecordsTable({ logs }: { readonly logs: readonly Charge[] }) {
  // Stands before the early return because hooks must run in the same order on each render.
  const t = useTranslate();
  if (logs.length === 0) return <EmptyState title={t("billing.emptyRecords")} />;
  return (
    <table className={styles.table}>
      <thead>
        <tr>
          <th>{t("billing.recordType")}</th>
          <th>{t("billing.recordSubject")}</th>
          <th>{t("billing.recordCost")}</th>
          <th>{t("billing.recordTime")}</th>
        </tr>
      </thead>
      <tbody>
        {newestRecords(logs).map(({ eventID, source, subject, debitCredit, createdAt }) => {
          // Needs both fields: SERVICE_MERIX_API alone would be "other", but with the subject
          // "nano-banana" it becomes "image" and gets the filled badge.
          const category = billingCategoryOf(source, subject);
          return (
            <tr key={eventID}>
              <td>
                <Badge variant={category === "other" ? "outline" : "secondary"}>
                  {t(`billing.category.${category}`)}
                </Badge>
              </td>
              <td>
                <div className={styles.subject} title={subject || source}>
                  {recordSubjectLabel(source, subject, t)}
                </div>
                <div className={styles.source}>{billingSourceLabel(source, t)}</div>
              </td>
              <td>{formatCreditAmount(toCreditNumber(debitCredit))}</td>
              <td>{createdAt === undefined ? "--" : formatChargeTime(createdAt)}</td>
            </tr>
          );
        })}
      </tbody>
    </table>
  );
}
