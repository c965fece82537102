import clsx from "clsx";
import type { ComponentProps } from "react";
import styles from "./icon-button.module.css";
import { WithTooltip } from "./tooltip";

interface IconButtonProps extends Omit<ComponentProps<"button">, "title"> {
  /** What the button does: its name for screen readers and its tooltip. */
  label: string;
  /** The class of an icon. */
  icon: string;
  /** Shows that the button works, and takes no more clicks. */
  busy?: boolean;
  tooltip?: boolean;
  tooltipSide?: "top" | "bottom" | "left" | "right";
  tooltipAlign?: "start" | "center" | "end";
}

/** A quiet button that is an icon, with words beside it where the window is wide enough for them. */
export function IconButton({
  label,
  icon,
  busy = false,
  tooltip = true,
  tooltipSide = "bottom",
  tooltipAlign = "center",
  className,
  children,
  ...button
}: IconButtonProps) {
  const element = (
    <button
      type="button"
      aria-label={label}
      aria-busy={busy}
      title={tooltip ? undefined : label}
      className={clsx(styles.button, className)}
      {...button}
      disabled={busy || button.disabled}
    >
      <i className={busy ? "i-hugeicons:loading-03 is-spinning" : icon} aria-hidden />
      {children && <span className={styles.text}>{children}</span>}
    </button>
  );
  if (!tooltip) return element;
  return (
    <WithTooltip label={label} side={tooltipSide} align={tooltipAlign}>
      {element}
    </WithTooltip>
  );
}
