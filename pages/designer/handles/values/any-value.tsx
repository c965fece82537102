/*
 * Draws a button for the kind and, once a kind is known, the editor for a value of it. The kind
 * comes from the store; while that one is open, the type of the present value decides instead.
 */
import { kindOptions } from "#/pages/designer/handles/kind-options";
import { valueTypeOf } from "#/pages/designer/handles/model/handle-error";
import { kindRules } from "#/pages/designer/handles/model/kind-menu";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { isOpenKind, type WidgetKind } from "#/pages/flow/model/widget-kind";
import { useValue } from "#/pages/kit/use-value";
import { KindButton } from "./kind-button";
import { TypedValue, type TypedValueProps } from "./typed-value";
import { useEditedValue } from "./value-editor";

/** Where anything may stand, people choose a kind, and then edit a value of it. */
export function AnyValue(props: Omit<TypedValueProps, "kind">) {
  const { store, showsError } = props;
  const words = useDesignerTexts();
  const chosen = useValue(store.widgetType$);
  // The hook is asked as "any", since the real kind is worked out from the value that it returns.
  const { value, disabled } = useEditedValue({ ...props, kind: "any" });
  // The types of data are kinds too.
  const kind = isOpenKind(chosen) ? valueTypeOf(value) : (chosen as TypedValueProps["kind"]);
  // While there is no kind, "any" is left out of the menu; afterwards it is offered if the rule
  // for choices lets it through.
  const allows = (other: WidgetKind) => kindRules.choice(other) && (kind !== undefined || other !== "any");
  return (
    <>
      <KindButton
        label={props.label}
        kind={kind}
        options={kindOptions(words, allows)}
        onChoose={(next) => store.chooseKind(next)}
        disabled={disabled}
        showsError={showsError}
      />
      {kind && <TypedValue {...props} kind={kind} />}
    </>
  );
}
