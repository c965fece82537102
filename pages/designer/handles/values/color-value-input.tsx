import { fieldsOf } from "#/base/read-fields";
import { ColorPicker } from "#/pages/designer/kit/color-picker";
import { colorTypes } from "#/pages/flow/handles/color-type";
import { widgetKindOf } from "#/pages/flow/model/widget-kind";
import { useCanEditSchema, type ValueEditorProps } from "./value-editor";
import { valueText } from "./value-text";

export function ColorValueInput(props: ValueEditorProps) {
  const { schema$, context } = props.store;
  const { value, schema, disabled, write, onClear } = props;
  // Where a node has chosen the kind, there is no definition to change.
  const isDefined = useCanEditSchema(context) && widgetKindOf(schema$.peek()) === "color";
  const options = fieldsOf(schema["ui:options"]);
  return (
    <ColorPicker
      aria-label={props.label}
      value={valueText(value)}
      type={colorTypes.find((type) => type === options.colorType)}
      onTypeChange={
        isDefined
          ? (colorType) => schema$.set({ ...schema, "ui:options": { ...options, colorType } })
          : undefined
      }
      onChange={write}
      onClear={onClear}
      disabled={disabled}
    />
  );
}
