/*
 * Draws a controlled checkbox inside its own `<label>`, so a click on the words toggles it too.
 * The words are worked out anew from `checked` at each render, and the new state goes only to
 * `onChange`: the tick stays as it was until the caller passes another `checked`.
 */
import clsx from "clsx";
import type { MouseEvent } from "react";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { type ToggleLabel, toggleLabelText } from "./toggle-label";
import { tooltipProps } from "./tooltip-props";
import tick from "#/pages/kit/fields/tick.module.css";
import styles from "./designer-checkbox.module.css";

interface DesignerCheckboxProps {
  readonly checked: boolean;
  readonly onChange: (isChecked: boolean) => void;
  readonly label: ToggleLabel;
  /** Leaves the words to screen readers and to the tooltip. */
  readonly compact?: boolean;
  readonly disabled?: boolean;
  readonly title?: string;
  readonly titlePlacement?: "top" | "bottom" | "left" | "right";
  readonly onContextMenu?: (event: MouseEvent) => void;
  readonly className?: string;
}

export function DesignerCheckbox(props: DesignerCheckboxProps) {
  const { checked, onChange, compact = false, disabled, title, titlePlacement = "top" } = props;
  // The input always gets these words as its name, so screen readers have them in compact mode
  // too. The tooltip shows `title` if there is one, and falls back to the words only when compact,
  // where they are not drawn.
  const label = toggleLabelText(props.label, checked);
  return (
    <label
      className={clsx(
        tick.row,
        styles.row,
        compact && styles.compact,
        designerClasses.noDrag,
        props.className,
      )}
      onContextMenu={props.onContextMenu}
      {...tooltipProps(title ?? (compact ? label : undefined), titlePlacement)}
    >
      <input
        type="checkbox"
        className={tick.tick}
        checked={checked}
        disabled={disabled}
        aria-label={label}
        onChange={({ currentTarget }) => onChange(currentTarget.checked)}
      />
      {!compact && label}
    </label>
  );
}
