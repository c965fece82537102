import { NumberEntry } from "./number-entry";
import type { ValueEditorProps } from "./value-editor";

export function NumberValueInput(props: ValueEditorProps) {
  const { write, ...edited } = props.edited;
  return <NumberEntry aria-label={props.label} {...edited} onChange={write} />;
}
