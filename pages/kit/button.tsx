import clsx from "clsx";
import { PressButton, type PressButtonProps } from "./press-button";
import styles from "./button.module.css";

interface ButtonProps extends PressButtonProps {
  /** `primary` is what one came for, once in a place; `quiet` has no frame. */
  readonly variant?: "primary" | "default" | "quiet";
  /** What it does can't be undone. */
  readonly danger?: boolean;
  readonly small?: boolean;
  /** As wide as its place. */
  readonly block?: boolean;
  /** The class of an icon. While the button is busy, a turning one takes its place. */
  readonly icon?: string;
}

/** A button with words on it. */
export function Button({
  variant = "default",
  danger = false,
  small = false,
  block = false,
  icon,
  className,
  children,
  ...button
}: ButtonProps) {
  const shownIcon = button.busy ? "i-hugeicons:loading-03 is-spinning" : icon;
  return (
    <PressButton
      className={clsx(
        styles.button,
        styles[variant],
        danger && styles.danger,
        small && styles.small,
        block && styles.block,
        className,
      )}
      {...button}
    >
      {shownIcon && <i className={clsx(shownIcon, !icon && !block && styles.over)} aria-hidden />}
      <span className={styles.label}>{children}</span>
    </PressButton>
  );
}
