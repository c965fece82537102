import { BooleanEntry } from "./boolean-entry";
import { type ValueEditorProps, useEditedValue } from "./value-editor";

export function BooleanValueInput(props: ValueEditorProps) {
  const { value, write, onClear, disabled } = useEditedValue(props);
  return <BooleanEntry value={value} onChange={write} onClear={onClear} disabled={disabled} />;
}
