/*
 * Edits a string in a plain input whose text goes to `write` unchanged. A disabled value is passed
 * on as read-only and quiet.
 */
import { DesignerInput } from "#/pages/designer/kit/designer-input";
import type { ValueEditorProps } from "./value-editor";
import { valueText } from "./value-text";

export function StringValueInput(props: ValueEditorProps) {
  const { value, disabled, write, onClear } = props;
  return (
    <DesignerInput
      aria-label={props.label}
      value={valueText(value)}
      onChange={write}
      onClear={onClear}
      readOnly={disabled}
      quiet={disabled}
    />
  );
}
