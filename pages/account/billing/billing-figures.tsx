/*
 * Turns usage and balance into the four metrics, two panels and two wide panels of the billing
 * page. The two sources arrive independently, so each figure must cope with either one being
 * absent. Absent usage yields undefined values or a number of placeholder lines, while usage that
 * came without the needed part yields "--". Figures derived from both, such as the coverage, need
 * both to be known.
 */
import { Button } from "#/pages/kit/button";
import { useTranslate } from "#/pages/kit/use-translate";
import { formatCreditAmount } from "../credit-formats";
import type { useCreditBalance } from "../use-credit-balance";
import { BalanceLotList } from "./balance-lot-list";
import { BillingCategoryList } from "./billing-category-list";
import { BillingMetric } from "./billing-metric";
import { BillingPanel } from "./billing-panel";
import { BillingRecordsTable } from "./billing-records-table";
import { DailyTrend } from "./daily-trend";
import { summarizeCategories, toCreditNumber, type Usage } from "./usage-figures";
import styles from "./billing-figures.module.css";

interface BillingFiguresProps {
  /** Absent until it has been asked for. */
  readonly usage: Usage | undefined;
  readonly balance: ReturnType<typeof useCreditBalance>;
  readonly onBuy: () => void;
}

/** What could not be loaded is told apart from what is nothing. */
const unknown = "--";

export function BillingFigures({ usage, balance, onBuy }: BillingFiguresProps) {
  const t = useTranslate();
  // The chat metric below reads the first entry, so it relies on `summarizeCategories` putting
  // chat first.
  const categories = usage && summarizeCategories(usage);
  // Undefined when the spending is absent, which differs from a sum of 0. The later tests
  // therefore compare with undefined and not for truth.
  const spent = usage?.spend && categories!.reduce((sum, { credit }) => sum + credit, 0);
  // 300 credits over 30 days give 10 a day.
  const daily = usage && spent !== undefined ? spent / usage.days : undefined;
  const available = balance.total && toCreditNumber(balance.total.currentCredit);
  const days = usage?.days ?? unknown;
  // Undefined when the metering or its total is absent, and then shown as "--".
  const calls = usage?.metering?.total?.eventCount;

  const amount = (credits: number | undefined) =>
    credits === undefined ? unknown : formatCreditAmount(credits);
  // Holds a text back until there is usage, so "--" appears only for what was asked for and is
  // still not known.
  const whenKnown = (text: string) => (usage ? text : undefined);
  // How many whole days the balance lasts at the period's average. With 95 credits and 10 a day it
  // is 9; with 15 it is 1, which has its own text.
  const coverage = () => {
    if (available === undefined || daily === undefined) return unknown;
    // Must come before the division: without spending there is no rate at which the balance would
    // run out.
    if (daily <= 0) return t("billing.coverageStable");
    // A balance of -20 at 10 a day gives -2, raised to 0.
    const left = Math.max(Math.floor(available / daily), 0); // an account can be overdrawn
    return left === 1 ? t("billing.coverageOneDay") : t("billing.coverage", { days: left });
  };

  return (
    <>
      <section className={styles.metrics} aria-label={t("billing.summary")}>
        <BillingMetric
          icon="i-hugeicons:piggy-bank"
          label={t("billing.availableCredits")}
          value={available === undefined && !balance.error ? undefined : amount(available)}
          meta={whenKnown(coverage())}
        />
        <BillingMetric
          icon="i-hugeicons:sparkles"
          label={t("billing.periodSpend")}
          value={whenKnown(amount(spent))}
          meta={whenKnown(t("billing.averageDaily", { amount: amount(daily) }))}
        />
        <BillingMetric
          icon="i-hugeicons:bubble-chat"
          label={t("billing.chatSpend")}
          value={whenKnown(amount(usage?.spend && categories![0]!.credit))}
          meta={t("billing.chatSpendMeta")}
        />
        <BillingMetric
          icon="i-hugeicons:left-to-right-list-bullet"
          label={t("billing.callCount")}
          value={whenKnown(calls?.toLocaleString() ?? unknown)}
          meta={whenKnown(t("billing.callCountMeta", { days }))}
        />
      </section>
      <div className={styles.pair}>
        <BillingPanel
          title={t("billing.categoryTitle")}
          meta={t("billing.categoryMeta")}
          lines={usage ? 0 : 9}
        >
          {usage && <BillingCategoryList usage={usage} />}
        </BillingPanel>
        <BillingPanel
          title={t("billing.balanceLotsTitle")}
          meta={t("billing.balanceLotsMeta")}
          lines={balance.lots || balance.error ? 0 : 9}
        >
          {balance.lots ? (
            <BalanceLotList
              lots={balance.lots}
              emptyAction={<Button onClick={onBuy}>{t("billing.purchaseCredits")}</Button>}
            />
          ) : (
            unknown
          )}
        </BillingPanel>
      </div>
      <BillingPanel
        title={t("billing.trendTitle")}
        meta={whenKnown(t("billing.trendMeta", { days }))}
        lines={usage ? 0 : 8}
      >
        {usage?.spend ? <DailyTrend usage={usage} /> : unknown}
      </BillingPanel>
      <BillingPanel title={t("billing.recordsTitle")} meta={t("billing.recordsMeta")} lines={usage ? 0 : 10}>
        {usage?.logs ? <BillingRecordsTable logs={usage.logs} /> : unknown}
      </BillingPanel>
    </>
  );
}
