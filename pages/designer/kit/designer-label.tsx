/*
 * Lays out the words for a control in a row, with optional nodes around them and a question mark
 * that explains more. The question mark stands outside the `<label>`, so a click on it does not
 * activate the control, and it can take the focus, so keyboard users reach it.
 */
import clsx from "clsx";
import type { ReactNode } from "react";
import { tooltipProps } from "./tooltip-props";
import styles from "./designer-label.module.css";

interface DesignerLabelProps {
  readonly htmlFor?: string;
  /** The tooltip of the words. */
  readonly title?: string;
  /** Explains more at a question mark behind the words. */
  readonly help?: string;
  readonly prefix?: ReactNode;
  readonly suffix?: ReactNode;
  readonly disabled?: boolean;
  readonly onClick?: () => void;
  readonly className?: string;
  readonly children: ReactNode;
}

/** What a control is for. */
export function DesignerLabel(props: DesignerLabelProps) {
  // What remains in `label` is `htmlFor` and `onClick`. `disabled` only changes the look of the
  // row; a click on the words still calls `onClick`.
  const { title, help, prefix, suffix, disabled = false, className, children, ...label } = props;
  return (
    <div className={clsx(styles.row, disabled && styles.disabled, className)}>
      {prefix}
      <label className={styles.label} {...label} {...tooltipProps(title)}>
        {children}
      </label>
      {help && (
        <i
          role="note"
          tabIndex={0}
          aria-label={help}
          className={clsx("i-codicon:question", styles.help)}
          {...tooltipProps(help, "top")}
        />
      )}
      {suffix}
    </div>
  );
}
