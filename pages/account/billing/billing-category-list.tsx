/*
 * Draws a row for each category that `summarizeCategories` returns, with its bar measured against
 * the sum of them all. Spending and call counts come from separate parts of the usage, so either
 * can be "--" while the other is shown.
 */
import { useTranslate } from "#/pages/kit/use-translate";
import { formatCreditAmount, formatPercent } from "../credit-formats";
import { AmountRow } from "./amount-row";
import { type BillingCategory, summarizeCategories, type Usage } from "./usage-figures";
import styles from "./amount-row.module.css";

const icons: Record<BillingCategory, string> = {
  chat: "i-hugeicons:bubble-chat",
  image: "i-hugeicons:image-02",
  other: "i-hugeicons:sparkles",
};

/** What the credits of a period went to. */
export function BillingCategoryList({ usage }: { readonly usage: Usage }) {
  const t = useTranslate();
  const categories = summarizeCategories(usage);
  const total = categories.reduce((sum, { credit }) => sum + credit, 0);
  return (
    <ul className={styles.list}>
      {categories.map(({ category, credit, eventCount }) => {
        // 30 credits of 120 give 25. A period without spending gives 0 instead of dividing by
        // zero.
        const share = total > 0 ? (credit * 100) / total : 0;
        // Without metering the count isn't known, which must not read as no calls.
        const count = usage.metering ? eventCount.toLocaleString() : "--";
        return (
          <AmountRow
            key={category}
            icon={icons[category]}
            tone={category}
            name={t(`billing.category.${category}`)}
            detail={t("billing.categoryCalls", { count })}
            percent={share}
            amount={usage.spend ? formatCreditAmount(credit) : "--"}
            amountDetail={usage.spend ? formatPercent(share) : ""}
          />
        );
      })}
    </ul>
  );
}
