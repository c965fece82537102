import type { CSSProperties } from "react";
import styles from "./amount-row.module.css";

interface AmountRowProps {
  readonly icon?: string;
  /** Gives the bar a colour of its own. */
  readonly tone?: string;
  readonly name: string;
  readonly detail: string;
  /** How far the bar reaches, of 100. */
  readonly percent: number;
  readonly amount: string;
  readonly amountDetail: string;
}

/** An amount with what it is, and a bar that compares it. */
export function AmountRow({ icon, tone, name, detail, percent, amount, amountDetail }: AmountRowProps) {
  const width = Math.min(Math.max(percent, 0), 100);
  return (
    <li className={styles.row}>
      {icon && <i className={icon} aria-hidden />}
      <div className={styles.text}>
        <div className={styles.name}>{name}</div>
        <div className={styles.detail}>{detail}</div>
        <div className={styles.track} data-tone={tone}>
          <div className={styles.bar} style={{ "--percent": `${width}%` } as CSSProperties} />
        </div>
      </div>
      <div className={styles.amounts}>
        <div className={styles.name}>{amount}</div>
        <div className={styles.detail}>{amountDetail}</div>
      </div>
    </li>
  );
}
