/*
 * Maps each kind of value to the component that edits it, so that callers look an editor up
 * instead of branching on the kind. The record's type asks for an entry for every kind in
 * `TypedKind`, so a new widget kind must either get an editor here or be excluded there.
 * `isTypedKind` reads the same table, which keeps the check at run time in step with the type.
 */
import { NullValue } from "#/pages/designer/kit/null-value";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import type { WidgetKind } from "#/pages/flow/model/widget-kind";
import { BooleanValueInput } from "./boolean-value-input";
import { ColorValueInput } from "./color-value-input";
import { DateValueInput } from "./date-value-input";
import { FoldedValueButton } from "./folded-value-button";
import { ItemKindSelect } from "./item-kind-select";
import { NumberValueInput } from "./number-value-input";
import { PathValueInput } from "./path-value-input";
import { MultiSelectValueInput, SelectValueInput } from "./select-value-input";
import { StringValueInput } from "./string-value-input";
import type { ValueEditor } from "./value-editor";
import { ValueLabel } from "./value-label";
import { VaultValueInput } from "./vault-value-input";

/** The others leave open what a value is. */
type TypedKind = Exclude<WidgetKind, "any" | "variable" | "anyOf" | "oneOf" | "allOf">;

/**
 * Callers must ask this before they index `valueEditors`: "anyOf", for one, has no entry and would
 * give undefined as a component.
 */
export function isTypedKind(kind: WidgetKind): kind is TypedKind {
  return Object.hasOwn(valueEditors, kind);
}

/** What edits the values of each kind, in one line. */
export const valueEditors: Readonly<Record<TypedKind, ValueEditor>> = {
  string: StringValueInput,
  number: NumberValueInput,
  integer: NumberValueInput,
  file: PathValueInput,
  dir: PathValueInput,
  save: PathValueInput,
  secret: VaultValueInput,
  credential: VaultValueInput,
  boolean: BooleanValueInput,
  color: ColorValueInput,
  text: FoldedValueButton,
  object: FoldedValueButton,
  array: ItemKindSelect,
  select: SelectValueInput,
  multiSelect: MultiSelectValueInput,
  date: DateValueInput,
  binary: BinaryLabel,
  null: NullValue,
};

/** Such data comes from other nodes only. */
function BinaryLabel() {
  // Takes none of the editor's props, so it neither shows nor writes the value.
  const words = useDesignerTexts();
  return <ValueLabel>{words("inputHandleEditor.noData")}</ValueLabel>;
}
