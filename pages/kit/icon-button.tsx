import clsx from "clsx";
import { PressButton, type PressButtonProps } from "./press-button";
import { WithTooltip } from "./tooltip";
import styles from "./icon-button.module.css";

interface IconButtonProps extends Omit<PressButtonProps, "title"> {
  /** What the button does: its name for screen readers and its tooltip. */
  label: string;
  /** The class of an icon. */
  icon: string;
  tooltip?: boolean;
  tooltipSide?: "top" | "bottom" | "left" | "right";
  tooltipAlign?: "start" | "center" | "end";
}

/** A quiet button that is an icon, with words beside it where the window is wide enough for them. */
export function IconButton({
  label,
  icon,
  tooltip = true,
  tooltipSide = "bottom",
  tooltipAlign = "center",
  className,
  children,
  ...button
}: IconButtonProps) {
  const element = (
    <PressButton
      aria-label={label}
      title={tooltip ? undefined : label}
      className={clsx(styles.button, className)}
      {...button}
    >
      <i className={button.busy ? "i-hugeicons:loading-03 is-spinning" : icon} aria-hidden />
      {children && <span className={styles.text}>{children}</span>}
    </PressButton>
  );
  if (!tooltip) return element;
  return (
    <WithTooltip label={label} side={tooltipSide} align={tooltipAlign}>
      {element}
    </WithTooltip>
  );
}
