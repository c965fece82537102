import { DateTimePicker } from "#/pages/designer/kit/date-time-picker";
import { dateFormatOf, formatDateValue, parseDateValue } from "#/pages/flow/model/date-value";
import type { ValueEditorProps } from "./value-editor";

export function DateValueInput(props: ValueEditorProps) {
  const { value, schema, disabled, write, onClear } = props;
  const format = dateFormatOf(schema);
  return (
    <DateTimePicker
      aria-label={props.label}
      value={parseDateValue(value)}
      showDate={format !== "time"}
      showTime={format !== "date"}
      onChange={(date) => write(formatDateValue(date, format))}
      onClear={onClear}
      disabled={disabled}
    />
  );
}
