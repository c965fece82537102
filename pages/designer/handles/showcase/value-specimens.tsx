/*
 * Shows the value editor of each widget kind in a table, one row per kind and one column per
 * state. A row picks a schema and an initial value, and each of its cells turns these into a
 * pretended handle, draws the editor for it and prints the current value as JSON beside it. Path
 * editors get their dialog from the context, where a pretended one answers at once.
 */
import { useEffect, useState } from "react";
import { HandleEditorContext, type PathRequest } from "#/pages/designer/handles/handle-editor-context";
import { ValueWidget } from "#/pages/designer/handles/values/value-widget";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import type { JsonSchema } from "#/pages/flow/model/handle-definition";
import { factsOf, type WidgetKind, widgetKinds } from "#/pages/flow/model/widget-kind";
import { Specimen } from "#/pages/kit/showcase/specimen";
import { useValue } from "#/pages/kit/use-value";
import { type PretendedHandle, pretendHandle } from "./pretend-handle";
import valueStyles from "#/pages/designer/handles/values/value-widget.module.css";
import styles from "./value-specimens.module.css";

/**
 * Labels belong to options by position: "s" is Small, "m" is Medium, "l" is Large. The multiple
 * choice below reuses both lists, so they have to stay equally long.
 */
const sizes = { enum: ["s", "m", "l"], "ui:options": { labels: ["Small", "Medium", "Large"] } };
/**
 * The `anyOf` sample has a label for the first type only, so it also shows a type without one.
 */
const types = [{ type: "object", properties: { city: { type: "string" } } }, { type: "number" }];

/** Kinds whose template says too little to show them. */
const schemas: Partial<Record<WidgetKind, JsonSchema>> = {
  select: sizes,
  multiSelect: {
    type: "array",
    uniqueItems: true,
    items: { enum: sizes.enum },
    "ui:options": sizes["ui:options"],
  },
  anyOf: { anyOf: types, "ui:options": { labels: ["Place"] } },
  oneOf: { oneOf: types },
};

/**
 * No dialog opens: the promise is already resolved, with a path that ends in the requested type.
 */
const pretendDialog = {
  choosePath: ({ type }: PathRequest) => Promise.resolve(`/zavik-driver/zavik-storage/chosen-${type}`),
};

/** The editor of each kind: with nothing in it yet, with null, with a value, and for who can only look. */
export function ValueSpecimens() {
  return (
    <Specimen title="Values, with what their owners have">
      <HandleEditorContext value={pretendDialog}>
        <div className={styles.table}>
          {["", "Unset", "Null", "Set", "Read only"].map((name) => (
            <small key={name}>{name}</small>
          ))}
          {(Object.keys(widgetKinds) as WidgetKind[]).map((kind) => (
            <KindRow key={kind} kind={kind} />
          ))}
        </div>
      </HandleEditorContext>
    </Specimen>
  );
}

function KindRow({ kind }: { readonly kind: WidgetKind }) {
  const words = useDesignerTexts();
  // A schema from the table above wins over the template of the kind.
  const schema: JsonSchema = schemas[kind] ?? widgetKinds[kind].template;
  // Not every kind has an `initial`. Without one this is undefined, and the last two cells of the
  // row get no value.
  const initial = factsOf(kind).initial?.(schema);
  // The fragment puts five elements right into the table, one under each of the five headings.
  // Another state needs another heading too.
  return (
    <>
      <span className={styles.kind}>
        <i className={widgetKinds[kind].icon} aria-hidden /> {words(`preset.${kind}`)}
      </span>
      <Value name={`${kind} unset`} schema={schema} />
      <Value name={`${kind} null`} schema={schema} value={null} isNullable />
      <Value name={`${kind} set`} schema={schema} value={initial} />
      <Value name={`${kind} fixed`} schema={schema} value={initial} role="guest" />
    </>
  );
}

interface ValueProps extends PretendedHandle {
  readonly name: string;
}

/**
 * The name is only for labels; everything else describes the handle to pretend.
 */
function Value({ name, ...handle }: ValueProps) {
  const [row] = useState(() => pretendHandle(handle));
  useEffect(() => () => row.dispose(), [row]);
  // `value$` is optional in the store, so the assertion relies on pretended handles having one.
  const value = useValue(row.widget.value$!);
  return (
    <div className={styles.value}>
      <div className={valueStyles.place}>
        <ValueWidget label={name} store={row.widget} showsError />
      </div>
      <output aria-label={`${name}: value`}>{value === undefined ? "" : JSON.stringify(value)}</output>
    </div>
  );
}
