/*
 * Edits a date with a picker whose value and handlers come from `editDateValue`. They are spread
 * first, so the label, `onClear` and `disabled` given here win.
 */
import { DateTimePicker } from "#/pages/designer/kit/date-time-picker";
import { editDateValue } from "#/pages/flow/model/date-value";
import type { ValueEditorProps } from "./value-editor";

export function DateValueInput({ value, schema, label, disabled, write, onClear }: ValueEditorProps) {
  return (
    <DateTimePicker
      {...editDateValue(value, schema, write)}
      aria-label={label}
      onClear={onClear}
      disabled={disabled}
    />
  );
}
