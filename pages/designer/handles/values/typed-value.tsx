import { useCanEditSchema, useEditedSchema, type ValueEditorProps } from "./value-editor";
import { useValue } from "#/pages/kit/use-value";
import type { WidgetKind } from "#/pages/flow/model/widget-kind";
import { DefineOptionsButton } from "./define-options-button";
import { SetValueButton } from "./set-value-button";
import { type OpenKind, valueEditors } from "./value-editors";
import { valueFit } from "./value-fit";
import { schemaOptionsOf } from "#/pages/flow/model/schema-options";

export interface TypedValueProps extends ValueEditorProps {
  readonly kind: Exclude<WidgetKind, OpenKind>;
  readonly showsError: boolean;
}

/** A value whose kind is known: its editor, or what must be done first. */
export function TypedValue({ showsError, ...props }: TypedValueProps) {
  const { store, kind, isNullable } = props;
  const schema = useEditedSchema(store, kind);
  const value = useValue(store.value$!);
  const isAuthor = useCanEditSchema(store.context);
  const hasOptions = kind === "select" || kind === "multiSelect";
  if (isAuthor && hasOptions && schemaOptionsOf(schema).length === 0)
    return <DefineOptionsButton context={store.context} />;
  const fit = valueFit(kind, schema, value, isNullable);
  const isTemplate = !store.context.vault && (kind === "secret" || kind === "credential");
  if (fit !== "fits" && !isTemplate) return <SetValueButton fit={fit} showsError={showsError} {...props} />;
  const Editor = valueEditors[kind];
  return <Editor {...props} />;
}
