/*
 * Draws one bar per calendar day from the sums of buildDailyTrend, scaled to the day with the
 * highest spend. Without any positive spend it shows an empty state.
 */
import type { CSSProperties } from "react";
import { EmptyState } from "#/pages/kit/empty-state";
import { useTranslate } from "#/pages/kit/use-translate";
import { formatCreditAmount } from "../credit-formats";
import { formatShortDate } from "../date-formats";
import { buildDailyTrend, type Usage } from "./usage-figures";
import styles from "./daily-trend.module.css";

/** A bar for each day of the period. */
export function DailyTrend({ usage }: { readonly usage: Usage }) {
  const t = useTranslate();
  const trend = buildDailyTrend(usage);
  // The leading 0 keeps the result from being -Infinity for an empty trend. Past the check below,
  // the divisor is therefore positive and the trend has a first and a last day.
  const highest = Math.max(0, ...trend.map(({ credit }) => credit));
  if (highest === 0) return <EmptyState title={t("billing.coverageStable")} />;
  return (
    <>
      <ol className={styles.strip} aria-label={t("billing.trendTitle")}>
        {trend.map(({ day, credit }) => {
          const text = `${formatShortDate(day)}: ${formatCreditAmount(credit)}`;
          // The floor of 2 keeps a stub for days without spend: with a highest of 50, a credit of
          // 10 gives 20% and 0 gives 2%.
          const height = Math.max(2, (credit / highest) * 100);
          return (
            <li key={day} title={text} aria-label={text} data-empty={credit <= 0 || undefined}>
              <div className={styles.bar} style={{ "--height": `${height}%` } as CSSProperties} />
            </li>
          );
        })}
      </ol>
      <div className={styles.ends} aria-hidden>
        <span>{formatShortDate(trend[0]!.day)}</span>
        <span>{formatShortDate(trend.at(-1)!.day)}</span>
      </div>
    </>
  );
}
