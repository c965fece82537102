import { NumberEntry } from "./number-entry";
import { type ValueEditorProps, useEditedValue } from "./value-editor";

export function NumberValueInput(props: ValueEditorProps) {
  const { write, ...edited } = useEditedValue(props);
  return <NumberEntry aria-label={props.label} {...edited} onChange={write} />;
}
