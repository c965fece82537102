/*
 * Lets the user pick from the values that a schema names, one or several. The select controls know
 * only texts, so each option's value is turned into text by `valueText` on the way in, and
 * `valueOf` looks the chosen text up in the schema again on the way out. What is written thus
 * keeps its type: with the options 1 and 2, choosing "2" writes the number 2.
 */
import { shownLine } from "#/base/foreign-text/shown-line";
import { oncePerObject } from "#/base/once-per-object";
import { listOf } from "#/base/read-fields";
import { DesignerMultiSelect, DesignerSelect } from "#/pages/designer/kit/designer-select";
import type { JsonSchema } from "#/pages/flow/model/handle-definition";
import { schemaOptionsOf } from "#/pages/flow/model/schema-options";
import type { ValueEditorProps } from "./value-editor";
import { valueText } from "./value-text";
import styles from "./value-widget.module.css";

/** One of the values that the schema names. */
export function SelectValueInput(props: ValueEditorProps) {
  const { value, schema, disabled, write, onClear } = props;
  return (
    <DesignerSelect
      aria-label={props.label}
      className={styles.wide}
      value={valueText(value)}
      options={optionsOf(schema)}
      onChange={(text) => write(valueOf(schema, text))}
      onClear={onClear}
      disabled={disabled}
    />
  );
}

/** Any number of them. */
export function MultiSelectValueInput(props: ValueEditorProps) {
  // The `onClear` of the props is left aside here: clearing writes an empty list, and is offered
  // only while something is chosen.
  const { value, schema, disabled, write } = props;
  const chosen = listOf(value);
  return (
    <DesignerMultiSelect
      aria-label={props.label}
      className={styles.wide}
      value={chosen.map((entry) => valueText(entry))}
      options={optionsOf(schema)}
      onChange={(texts) => write(texts.map((text) => valueOf(schema, text)))}
      onClear={disabled || chosen.length === 0 ? undefined : () => write([])}
      disabled={disabled}
    />
  );
}

/**
 * Built once for each schema object, so that drawing again hands the select the same list.
 */
const optionsOf = oncePerObject((schema: JsonSchema) =>
  schemaOptionsOf(schema).map(({ value, label }) => {
    const text = valueText(value);
    return { value: text, label: shownLine(label || text) };
  }),
);

/**
 * A text that matches no option is returned as it is, and so written as a string.
 */
function valueOf(schema: JsonSchema, text: string): unknown {
  const option = schemaOptionsOf(schema).find(({ value }) => valueText(value) === text);
  return option ? option.value : text;
}
