import clsx from "clsx";
import type { ComponentProps } from "react";
import styles from "./icon-button.module.css";
import { WithTooltip } from "./tooltip";

interface IconButtonProps extends Omit<ComponentProps<"button">, "title"> {
  /** What the button does: its name for screen readers and its tooltip. */
  label: string;
  /** The class of an icon. */
  icon: string;
  tooltip?: boolean;
  tooltipSide?: "top" | "bottom" | "left" | "right";
  tooltipAlign?: "start" | "center" | "end";
}

/** A quiet button that is only an icon. */
export function IconButton({
  label,
  icon,
  tooltip = true,
  tooltipSide = "bottom",
  tooltipAlign = "center",
  className,
  ...button
}: IconButtonProps) {
  const element = (
    <button
      type="button"
      aria-label={label}
      title={tooltip ? undefined : label}
      className={clsx(styles.button, className)}
      {...button}
    >
      <i className={icon} aria-hidden />
    </button>
  );
  if (!tooltip) return element;
  return (
    <WithTooltip label={label} side={tooltipSide} align={tooltipAlign}>
      {element}
    </WithTooltip>
  );
}
