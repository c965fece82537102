/*
 * Draws the one-line editor of a position and redraws it whenever the store's `shown$` changes.
 * `drawValue` picks the controls from the declared kind, the present kind and the fit. A value of
 * one of several types gets a select for the type and, where it can be unfolded, another
 * `ValueWidget` below for the chosen type, so nested choices recurse through the same code.
 */
import { memo, useState } from "react";
import { oncePerObject } from "#/base/once-per-object";
import type { DesignerTranslate } from "#/pages/designer/core/designer-texts";
import { DesignerSelect } from "#/pages/designer/kit/designer-select";
import { ErrorCircle } from "#/pages/designer/kit/error-circle";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import type { AnyOfValue } from "#/pages/flow/handles/any-of-value";
import { canEditValue } from "#/pages/flow/handles/handle-context";
import type { ShownValue } from "#/pages/flow/handles/shown-value";
import type { ValueWidgetStore } from "#/pages/flow/handles/value-widget-store";
import type { JsonSchema } from "#/pages/flow/model/handle-definition";
import { schemaOptionsOf } from "#/pages/flow/model/schema-options";
import { useValue } from "#/pages/kit/use-value";
import { DefineOptionsButton } from "./define-options-button";
import { OpenKindButton } from "./open-kind-button";
import { RenderGuard } from "./render-guard";
import { SetValueButton } from "./set-value-button";
import type { ValueEditorProps } from "./value-editor";
import { isTypedKind, valueEditors } from "./value-editors";
import styles from "./value-widget.module.css";

interface ValueWidgetProps {
  /** What the value is called, for screen readers. */
  readonly label: string;
  readonly store: ValueWidgetStore;
  /** Marks a value that is missing. */
  readonly showsError?: boolean;
  /** It stands behind the choice of one of several types. */
  readonly isOption?: boolean;
}

/** Edits the value of one position, in one line. Beside other controls it needs a place of its own. */
export const ValueWidget = memo(function ValueWidget(widget: ValueWidgetProps) {
  // The guard lives in state, so one instance counts all drawings of this widget until it is
  // unmounted. The 1001st drawing first looks at the clock and starts a window; if the 2001st
  // comes within 500 ms of it, the error circle replaces the editor for good. No hook may follow
  // that early return.
  const { store, showsError = false } = widget;
  const [guard] = useState(() => new RenderGuard());
  const shown = useValue(store.shown$);
  const loop = guard.count(shown.kind);
  if (loop) return <ErrorCircle message={loop} />;
  const disabled = !canEditValue(store.context);
  return drawValue({
    ...widget,
    ...shown,
    showsError,
    disabled,
    // Handed over even when disabled, unlike `onClear`, so the editors must heed `disabled`
    // themselves.
    write: (next) => store.value$!.set(next),
    onClear: disabled ? undefined : () => store.clear(),
  });
});

/**
 * A plain function called while `ValueWidget` draws, not a component, so it must not call hooks
 * after its early returns.
 */
function drawValue(props: ValueEditorProps & ShownValue & { readonly showsError: boolean }) {
  const { store, declared, kind, fit } = props;
  if (fit === "lacksOptions") return <DefineOptionsButton context={store.context} />;
  const isOpen = declared === "any" || declared === "variable";
  // An open declaration keeps its kind button beside the editor: "any" holding a number gives
  // both. Kinds without an editor get the button alone, or the choice of types if the declaration
  // isn't open.
  if (!isTypedKind(kind)) return isOpen ? <OpenKindButton {...props} /> : <TypeChoice {...props} />;
  const Editor = valueEditors[kind];
  const editor = fit === "fits" ? <Editor {...props} /> : <SetValueButton {...props} fit={fit} />;
  if (!isOpen) return editor;
  return (
    <>
      <OpenKindButton {...props} />
      {editor}
    </>
  );
}

/** A value of one of several types. What doesn't fit into a row is edited below. */
function TypeChoice(props: ValueEditorProps) {
  const contents = useValue(props.store.contents$);
  // `Choice` is a component of its own because its hooks need `types`, which isn't there for other
  // contents.
  return contents?.kind === "anyOf" ? <Choice {...props} types={contents} /> : null;
}

/**
 * Cached by translator and then by schema, so another language gets new labels. The value is the
 * option's index as text, while a missing label counts from one: index 1 becomes number 2.
 */
const typeOptions = oncePerObject((words: DesignerTranslate) =>
  oncePerObject((schema: JsonSchema) =>
    schemaOptionsOf(schema).map(({ label }, index) => ({
      value: String(index),
      label: label || words("inputHandleEditor.widget.conditions.title", { index: index + 1 }),
    })),
  ),
);

function Choice({ types, ...props }: ValueEditorProps & { readonly types: AnyOfValue }) {
  const { label, schema, disabled } = props;
  const words = useDesignerTexts();
  // With nothing selected, the select shows the first type; this alone writes nothing.
  const selected = useValue(types.selected$) ?? 0;
  const option = useValue(types.option$);
  return (
    <>
      <DesignerSelect
        aria-label={label}
        className={styles.wide}
        value={String(selected)}
        options={typeOptions(words)(schema)}
        onChange={(index) => types.select(Number(index))}
        disabled={disabled}
      />
      {option && <FoldedOption label={label} store={option} showsError />}
    </>
  );
}

/**
 * Separate from `Choice` so that its hook runs only when there is an option's store to listen to.
 */
function FoldedOption(props: ValueWidgetProps) {
  const isExpandable = useValue(props.store.isExpandable$);
  return (
    isExpandable && (
      <div className={styles.place}>
        <ValueWidget {...props} isOption />
      </div>
    )
  );
}
