/*
 * Connects the number entry to a value editor; the schema passes through for the type and the
 * limits.
 */
import { NumberEntry } from "./number-entry";
import type { ValueEditorProps } from "./value-editor";

export function NumberValueInput(props: ValueEditorProps) {
  const { label, value, schema, disabled, write, onClear } = props;
  return (
    <NumberEntry
      aria-label={label}
      value={value}
      schema={schema}
      disabled={disabled}
      onChange={write}
      onClear={onClear}
    />
  );
}
