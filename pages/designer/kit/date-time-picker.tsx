import clsx from "clsx";
import type { ComponentProps } from "react";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { DateTimeInput } from "#/pages/kit/fields/date-time-input";
import { ClearButton } from "./clear-button";
import styles from "./date-time-picker.module.css";
import look from "./designer-theme.module.css";

interface DateTimePickerProps extends ComponentProps<typeof DateTimeInput> {
  /** Adds a button that takes the value away. */
  readonly onClear?: (() => void) | undefined;
}

/** A day, a time, or both. Nothing is written until the user chooses. */
export function DateTimePicker({ onClear, ...input }: DateTimePickerProps) {
  return (
    <span className={clsx(styles.row, designerClasses.noDrag)}>
      <DateTimeInput popupClassName={look.designer} {...input} />
      {onClear && !input.disabled && <ClearButton isOver onClear={onClear} />}
    </span>
  );
}
