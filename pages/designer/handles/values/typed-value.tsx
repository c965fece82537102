/*
 * Chooses what stands for a value of a known kind, in a fixed order: the button that defines
 * missing options, the button that sets a fitting value, and last the editor from `valueEditors`.
 * The hooks run before the first return, since React needs the same calls at each drawing.
 */
import { useCanEditSchema, useEditedValue, type ValueEditing } from "./value-editor";
import type { WidgetKind } from "#/pages/flow/model/widget-kind";
import { DefineOptionsButton } from "./define-options-button";
import { SetValueButton } from "./set-value-button";
import { type OpenKind, valueEditors } from "./value-editors";
import { valueFit } from "./value-fit";
import { schemaOptionsOf } from "#/pages/flow/model/schema-options";

export interface TypedValueProps extends ValueEditing {
  readonly kind: Exclude<WidgetKind, OpenKind>;
  readonly showsError: boolean;
}

/** A value whose kind is known: its editor, or what must be done first. */
export function TypedValue({ showsError, ...props }: TypedValueProps) {
  const { store, kind, isNullable } = props;
  const edited = useEditedValue(props);
  const { schema, value } = edited;
  const isAuthor = useCanEditSchema(store.context);
  const hasOptions = kind === "select" || kind === "multiSelect";
  // Only those who may change the schema are sent to define options; for others an empty list goes
  // on to the check of the fit.
  if (isAuthor && hasOptions && schemaOptionsOf(schema).length === 0)
    return <DefineOptionsButton context={store.context} />;
  const fit = valueFit(kind, schema, value, isNullable);
  // Without a vault, a secret or credential goes to its editor even when unset, because the picker
  // offers templates there.
  const isTemplate = !store.context.vault && (kind === "secret" || kind === "credential");
  if (fit !== "fits" && !isTemplate)
    return <SetValueButton fit={fit} showsError={showsError} edited={edited} {...props} />;
  const Editor = valueEditors[kind];
  return <Editor edited={edited} {...props} />;
}
