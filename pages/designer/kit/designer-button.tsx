/*
 * Draws a pressable button inside a frame, with optional nodes around its content, a count, an
 * arrow and a clear button. The caller's `className` goes to the frame, while the remaining props
 * go to the inner `PressButton`. They are spread last there, so a prop given by the caller wins
 * over the tooltip's prop of the same name.
 */
import clsx from "clsx";
import type { ReactNode } from "react";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { PressButton, type PressButtonProps } from "#/pages/kit/press-button";
import { ClearButton } from "./clear-button";
import { tooltipProps } from "./tooltip-props";
import styles from "./designer-button.module.css";

interface DesignerButtonProps extends Omit<PressButtonProps, "prefix"> {
  readonly variant?: "danger" | "outline";
  /** It opens something below. */
  readonly dropDown?: boolean;
  /** How many things are behind it. */
  readonly count?: number | undefined;
  /** What it opens is open. */
  readonly active?: boolean;
  readonly prefix?: ReactNode;
  readonly suffix?: ReactNode;
  /** Its tooltip. */
  readonly title?: string | undefined;
  readonly titlePlacement?: "top" | "bottom" | "left" | "right";
  /** Adds a button that takes away what this one shows. */
  readonly onClear?: (() => void) | undefined;
  readonly clearIcon?: string;
}

/** A button in a row of a node. */
export function DesignerButton({
  variant,
  dropDown = false,
  count,
  active = false,
  prefix,
  suffix,
  title,
  titlePlacement,
  onClear,
  clearIcon,
  className,
  children,
  ...button
}: DesignerButtonProps) {
  // `ClearButton` stands beside `PressButton`, not in it, because HTML allows no button inside
  // another. A disabled button shows none. `|| undefined` drops the data attributes altogether,
  // where `false` would be written out as "false". A count of 0 still shows, marked as empty; 999
  // shows as it is and 1000 as "999+".
  return (
    <span className={clsx(styles.frame, variant && styles[variant], className)}>
      <PressButton
        className={clsx(styles.button, designerClasses.noDrag)}
        data-active={active || undefined}
        {...tooltipProps(title, titlePlacement)}
        {...button}
      >
        {prefix}
        <span className={styles.content}>{children}</span>
        {count !== undefined && (
          <span className={styles.count} data-empty={count === 0 || undefined}>
            {count > 999 ? "999+" : count}
          </span>
        )}
        {suffix}
        {dropDown && <i className="i-codicon:chevron-down" aria-hidden />}
      </PressButton>
      {onClear && !button.disabled && <ClearButton onClear={onClear} icon={clearIcon} />}
    </span>
  );
}
