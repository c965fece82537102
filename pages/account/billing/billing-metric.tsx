/*
 * Shows one billing figure under an icon and a label, with a line of detail below. Value and
 * detail wait separately: each is a skeleton while undefined, and an empty string already counts
 * as loaded.
 */
import { Skeleton } from "#/pages/kit/skeleton";
import styles from "./billing-metric.module.css";

interface BillingMetricProps {
  readonly icon: string;
  readonly label: string;
  /** Absent while it loads, as the line below it. */
  readonly value: string | undefined;
  readonly meta: string | undefined;
}

export function BillingMetric({ icon, label, value, meta }: BillingMetricProps) {
  return (
    <div className={styles.metric}>
      <div className={styles.label}>
        <i className={icon} aria-hidden />
        {label}
      </div>
      <div className={styles.value}>{value ?? <Skeleton lines={1} />}</div>
      <div className={styles.meta}>{meta ?? <Skeleton lines={1} />}</div>
    </div>
  );
}
