/*
 * Renders a switch with its words and, if wanted, a button that clears the value. It holds no
 * state: the owner passes the value in and hears of changes through the callbacks.
 */
import clsx from "clsx";
import { isValidElement, type ReactElement } from "react";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { Switch } from "#/pages/kit/fields/switch";
import { ClearButton } from "./clear-button";
import { type ToggleLabel, toggleLabelText } from "./toggle-label";
import { tooltipProps } from "./tooltip-props";
import styles from "./toggle-switch.module.css";

interface ToggleSwitchProps {
  readonly checked: boolean;
  readonly onChange: (isOn: boolean) => void;
  /**
   * An element is shown as it is in both states; a pair of words is chosen by the checked value.
   */
  readonly label: ToggleLabel | ReactElement;
  /**
   * Also hides the clear button, even where onClear is given.
   */
  readonly disabled?: boolean;
  readonly title?: string;
  /** Adds a button that takes the value away. */
  readonly onClear?: (() => void) | undefined;
  readonly className?: string;
}

/** Yes or no, in words beside a switch. */
export function ToggleSwitch(props: ToggleSwitchProps) {
  const { checked, onChange, label, disabled = false, title, onClear, className } = props;
  // The clear button stands beside the label element, so it shares neither its clickable area nor
  // its tooltip. An undefined data-disabled leaves the attribute out, whereas React would write
  // false as "false".
  return (
    <span className={clsx(styles.row, designerClasses.noDrag, className)}>
      <label className={styles.toggle} data-disabled={disabled || undefined} {...tooltipProps(title, "top")}>
        <span className={styles.words}>
          {isValidElement(label) ? label : toggleLabelText(label, checked)}
        </span>
        <Switch className={styles.track} checked={checked} disabled={disabled} onCheckedChange={onChange} />
      </label>
      {onClear && !disabled && <ClearButton onClear={onClear} />}
    </span>
  );
}
