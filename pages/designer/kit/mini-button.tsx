import clsx from "clsx";
import type { ComponentProps } from "react";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { tooltipProps } from "./tooltip-props";
import styles from "./mini-button.module.css";

interface MiniButtonProps extends ComponentProps<"button"> {
  /** What it does: its name and its tooltip. */
  readonly label: string;
  /** The class of an icon. */
  readonly icon: string;
}

/** An icon to click, small enough for the controls and rows of a node. */
export function MiniButton({ label, icon, className, ...button }: MiniButtonProps) {
  return (
    <button
      type="button"
      className={clsx(styles.button, designerClasses.noDrag, className)}
      aria-label={label}
      {...tooltipProps(label, "top")}
      {...button}
    >
      <i className={icon} aria-hidden />
    </button>
  );
}
