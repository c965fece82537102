import { memo, useState } from "react";
import type { AnyOfValue } from "#/pages/designer/handles/model/any-of-value";
import { canEditValue } from "#/pages/designer/handles/model/handle-context";
import { typeOptionsOf } from "#/pages/designer/handles/model/type-options";
import type { ValueWidgetStore } from "#/pages/designer/handles/model/value-widget-store";
import { DesignerSelect } from "#/pages/designer/kit/designer-select";
import { ErrorCircle } from "#/pages/designer/kit/error-circle";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { schemaOptionsOf } from "#/pages/flow/model/schema-options";
import type { WidgetKind } from "#/pages/flow/model/widget-kind";
import { useValue } from "#/pages/kit/use-value";
import { AnyValue } from "./any-value";
import { DefineOptionsButton } from "./define-options-button";
import { TypedValue } from "./typed-value";
import { RenderGuard } from "./render-guard";
import { useCanEditSchema } from "./value-editor";
import styles from "./value-widget.module.css";

interface ValueWidgetProps {
  /** What the value is called, for screen readers. */
  readonly label: string;
  readonly store: ValueWidgetStore;
  /** Where the row has a choice of the kind itself; otherwise the definition's counts. */
  readonly kind?: WidgetKind;
  readonly isNullable: boolean;
  /** Marks a value that is missing. */
  readonly showsError?: boolean;
  /** It stands behind the choice of one of several types. */
  readonly isOption?: boolean;
}

/** Edits the value of one position, in one line. */
export const ValueWidget = memo(function ValueWidget({ kind, ...widget }: ValueWidgetProps) {
  const { store, showsError = false } = widget;
  const declared = useValue(store.schemaWidgetType$);
  const shown = kind ?? declared;
  const [guard] = useState(() => new RenderGuard());
  const loop = guard.count(shown);
  const props = { ...widget, showsError };
  return (
    <div className={styles.widget}>{loop ? <ErrorCircle message={loop} /> : drawValue(shown, props)}</div>
  );
});

type EditorProps = ValueWidgetProps & { readonly showsError: boolean };

function drawValue(kind: WidgetKind, props: EditorProps) {
  switch (kind) {
    case "any":
    case "variable":
      return <AnyValue {...props} />;
    case "anyOf":
    case "oneOf":
    case "allOf":
      return <ValueOfOneType {...props} />;
    default:
      return <TypedValue {...props} kind={kind} />;
  }
}

/** A value of one of several types. What doesn't fit into a row is edited below. */
function ValueOfOneType(props: EditorProps) {
  const contents = useValue(props.store.contents$);
  return contents?.kind === "anyOf" ? <TypeChoice {...props} contents={contents} /> : null;
}

function TypeChoice({ contents, ...props }: EditorProps & { readonly contents: AnyOfValue }) {
  const { store } = props;
  const words = useDesignerTexts();
  const schema = useValue(store.schema$);
  const isAuthor = useCanEditSchema(store.context);
  const selected = useValue(contents.selected$) ?? 0;
  const option = useValue(contents.option$);
  if (isAuthor && typeOptionsOf(schema).length === 0) return <DefineOptionsButton context={store.context} />;
  return (
    <>
      <DesignerSelect
        aria-label={props.label}
        className={styles.wide}
        value={String(selected)}
        options={schemaOptionsOf(schema).map(({ label }, index) => ({
          value: String(index),
          label: label || words("inputHandleEditor.widget.conditions.title", { index: index + 1 }),
        }))}
        onChange={(index) => contents.select(Number(index))}
        disabled={!canEditValue(store.context)}
      />
      {option && <FoldedOption {...props} store={option} />}
    </>
  );
}

function FoldedOption(props: EditorProps) {
  const isExpandable = useValue(props.store.isExpandable$);
  return isExpandable && <ValueWidget {...props} isOption />;
}
