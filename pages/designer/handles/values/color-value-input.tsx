/*
 * Edits a colour as text, and for those who may change the definition also the colour type, which
 * goes into the schema and not into the value.
 */
import { ColorPicker } from "#/pages/designer/kit/color-picker";
import { uiOptionsOf, withUiOption } from "#/pages/flow/model/ui-options";
import { widgetKindOf } from "#/pages/flow/model/widget-kind";
import { useCanEditSchema, type ValueEditorProps } from "./value-editor";
import { valueText } from "./value-text";

export function ColorValueInput(props: ValueEditorProps) {
  const { schema$, context } = props.store;
  // The hook below has to stay first in its condition: behind the `&&` it would be skipped in some
  // renders, which React forbids.
  const { value, schema, disabled, write, onClear } = props;
  // Where a node has chosen the kind, there is no definition to change.
  const isDefined = useCanEditSchema(context) && widgetKindOf(schema$.peek()) === "color";
  return (
    <ColorPicker
      aria-label={props.label}
      value={valueText(value)}
      type={uiOptionsOf(schema).colorType}
      onTypeChange={isDefined ? (type) => schema$.set(withUiOption(schema, "colorType", type)) : undefined}
      onChange={write}
      onClear={onClear}
      disabled={disabled}
    />
  );
}
