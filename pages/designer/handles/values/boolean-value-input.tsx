/*
 * Connects the switch to a value editor, whose `write` takes each new state.
 */
import { BooleanEntry } from "./boolean-entry";
import type { ValueEditorProps } from "./value-editor";

export function BooleanValueInput(props: ValueEditorProps) {
  const { value, write, onClear, disabled } = props;
  return <BooleanEntry value={value} onChange={write} onClear={onClear} disabled={disabled} />;
}
