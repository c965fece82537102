/*
 * Draws the contents of a value as a tree of rows and goes down into nested values by recursion.
 * `ValueRows` picks what to draw from the contents: fields, items, the chosen one of several
 * types, or a single row for anything else. A field or item row takes its open state from
 * `useExpansion` and, while open, puts another `ValueRows` with its own store below itself. The
 * `level` string gets a space appended on the way down, so nested rows know their place among the
 * tree lines. Edits go into the stores, the object or the list, and the rows follow because they
 * read the cells through `useValue`.
 */
import { useMemo, useState } from "react";
import { derive } from "#/base/cell";
import { needsEditor } from "#/base/foreign-text/field-weight";
import { ContentBox } from "#/pages/designer/kit/content-box";
import { DesignerInput } from "#/pages/designer/kit/designer-input";
import { DesignerSelect } from "#/pages/designer/kit/designer-select";
import { HandleRow } from "#/pages/designer/kit/handle-row";
import { addAction, removeAction } from "#/pages/designer/kit/row-actions";
import { siblingLevel } from "#/pages/designer/kit/tree-level";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import type { AnyOfValue } from "#/pages/flow/handles/any-of-value";
import type { ArrayValue } from "#/pages/flow/handles/array-value";
import { canEditValue } from "#/pages/flow/handles/handle-context";
import { kindRules } from "#/pages/flow/handles/kind-menu";
import type { ObjectFieldValue, ObjectValue } from "#/pages/flow/handles/object-value";
import type { ValueWidgetStore } from "#/pages/flow/handles/value-widget-store";
import { useValue } from "#/pages/kit/use-value";
import { CodeEditor } from "#/pages/preview/code/code-editor";
import { AddRow } from "../add-row";
import { FieldName } from "../field-name";
import { kindOptions } from "../kind-options";
import { valueText } from "../values/value-text";
import { ValueWidget } from "../values/value-widget";
import { FirstRows } from "./first-rows";
import { useExpansion } from "./use-expansion";
import { useRowKeys } from "./use-row-keys";
import valueStyles from "../values/value-widget.module.css";

interface ValueRowsProps {
  readonly store: ValueWidgetStore;
  /**
   * Names the editors for assistive technology, as rows drawn with `valueOnly` show no name.
   * Fields don't take it over: they are labelled with their own names.
   */
  readonly label: string;
  /** Where these rows stand in their tree, as `TreeLines` draws it. */
  readonly level: string;
}

/** The rows below a value that doesn't fit into one line. */
export function ValueRows(props: ValueRowsProps) {
  const { store, level, label } = props;
  // Both cells are read before the first branch, because hooks have to run in the same order at
  // each render.
  const contents = useValue(store.contents$);
  const kind = useValue(store.widgetType$);
  if (contents?.kind === "object") return <FieldRows object={contents} store={store} level={level} />;
  if (contents?.kind === "array") return <ItemRows {...props} list={contents} />;
  if (contents?.kind === "anyOf") return <TypeRows {...props} types={contents} />;
  // Reached only when the contents are no object, array or choice of types, so structure wins over
  // the widget type.
  if (kind === "text") return <TextRow {...props} />;
  return <HandleRow valueOnly level={level} value={<ValueWidget store={store} label={label} showsError />} />;
}

/**
 * A choice of types has no row of its own here: the chosen option is drawn at the same level and
 * under the same label. It goes back through `ValueRows`, so an option that is an object shows its
 * fields. Nothing is drawn while no option is chosen.
 */
function TypeRows({ types, ...props }: ValueRowsProps & { readonly types: AnyOfValue }) {
  const option = useValue(types.option$);
  return option && <ValueRows {...props} store={option} />;
}

/** As high as a text grows by itself, in pixels. */
const maxTextHeight = 300;

function TextRow({ store, label, level }: ValueRowsProps) {
  // The store must have a `value$` by the time it gets here; the assertion isn't checked at run
  // time.
  const value$ = store.value$!;
  const text = valueText(useValue(value$));
  const readOnly = !canEditValue(store.context);
  // Who writes stays in their field, whatever becomes of the text.
  const [isLong] = useState(() => needsEditor(text));
  // The choice between the two editors is made from the text at the first render and holds until
  // the row unmounts. Swapping them while somebody types would replace the field and lose the
  // focus.
  if (isLong) {
    const editor = (
      <ContentBox height$={store.height$} maxHeight={maxTextHeight} className={valueStyles.wide}>
        <CodeEditor
          wraps
          label={label}
          text={text}
          readOnly={readOnly}
          onChange={(next) => value$.set(next)}
        />
      </ContentBox>
    );
    return <HandleRow valueOnly resizable level={level} value={editor} />;
  }
  // `useValue(store.height$)` is called further down, after an early return. The order of hooks
  // still holds, because `isLong` has no setter and the same branch is taken at each render of a
  // mounted row.
  return (
    <HandleRow
      valueOnly
      resizable
      level={level}
      value={
        <DesignerInput
          multiline
          aria-label={label}
          value={text}
          readOnly={readOnly}
          height={useValue(store.height$)}
          maxHeight={maxTextHeight}
          onResize={(height) => store.height$.set(height)}
          onChange={(text) => value$.set(text)}
        />
      }
    />
  );
}

interface FieldRowsProps {
  readonly object: ObjectValue;
  readonly store: ValueWidgetStore;
  readonly level: string;
}

function FieldRows({ object, store, level }: FieldRowsProps) {
  const words = useDesignerTexts();
  const fields = useValue(object.fields$);
  // React keys come from this map rather than from the names. With a name as the key, renaming a
  // field would remount its row, and the input being typed in would lose the focus.
  const keys = useRowKeys(fields.map(({ name }) => name));
  // The memo keeps one derived cell for the same object; otherwise each render would create a new
  // one to read from.
  const canAdd = useValue(useMemo(() => derive(() => object.canAddField()), [object]));
  // An object without fields has no row that could carry the add action, so it gets a row for that
  // purpose. It appears only where the value can be edited, and without `onAdd` when the object
  // accepts no further field.
  if (fields.length === 0) {
    return canEditValue(store.context) ? (
      <AddRow
        level={level}
        label={words("inputHandleEditor.addField")}
        onAdd={canAdd ? () => object.addField() : undefined}
      />
    ) : null;
  }
  // The position is compared with the length of the whole list, not with the number of rows drawn.
  // Of three fields, index 2 is the last and gets the level that ends the tree line.
  const drawField = (field: ObjectFieldValue, index: number) => (
    <FieldRow
      key={keys.get(field.name)}
      object={object}
      field={field}
      level={siblingLevel(level, index === fields.length - 1)}
    />
  );
  return <FirstRows items={fields} draw={drawField} />;
}

interface FieldRowProps {
  readonly object: ObjectValue;
  readonly field: ObjectFieldValue;
  readonly level: string;
}

function FieldRow({ object, field, level }: FieldRowProps) {
  // The two parts of the value column are independent: the select for the type depends on
  // `isFixed`, the value widget on whether there is a `value$`. A field may show one, both or
  // neither.
  const { name, isFixed, widget } = field;
  const words = useDesignerTexts();
  const canEdit = useValue(useMemo(() => derive(() => object.canEditField(field)), [object, field]));
  const canAdd = useValue(useMemo(() => derive(() => object.canAddField(name)), [object, name]));
  const declared = useValue(widget.schemaWidgetType$);
  // For a field that can't be expanded, `expanded` is undefined, so no rows are drawn below it,
  // whatever its collapsed state says.
  const expansion = useExpansion(widget);
  return (
    <>
      <HandleRow
        level={level}
        isLast={level.endsWith(" ")}
        {...expansion}
        name={
          <FieldName
            name={name}
            readNames={() => object.fieldNames$.peek()}
            readOnly={!canEdit}
            onRename={(next) => object.renameField(name, next)}
          />
        }
        value={
          <>
            {isFixed && (
              <DesignerSelect
                aria-label={words("inputHandleEditor.handleTypeTitle")}
                value={declared}
                options={kindOptions(words, kindRules.part)}
                disabled={!canEdit}
                onChange={(kind) => widget.setSchemaKind(kind)}
              />
            )}
            {widget.value$ && (
              <div className={valueStyles.place}>
                <ValueWidget store={widget} label={name} showsError />
              </div>
            )}
          </>
        }
        actions={[
          addAction(words("inputHandleEditor.addField"), canAdd, () => object.addField(name)),
          removeAction(words("inputHandleEditor.deleteField"), canEdit, () => object.removeField(name)),
        ]}
      />
      {expansion.expanded && <ValueRows store={widget} label={name} level={`${level} `} />}
    </>
  );
}

function ItemRows({ list, ...props }: ValueRowsProps & { readonly list: ArrayValue }) {
  const { store, level, label } = props;
  const words = useDesignerTexts();
  const items = useValue(list.items$);
  const canEdit = canEditValue(store.context);
  // An empty list offers clearing beside adding, which an empty object doesn't. Where the value
  // can't be edited, nothing is drawn at all.
  if (items.length === 0) {
    return canEdit ? (
      <AddRow
        level={level}
        label={words("handleEditor.addItem")}
        onAdd={() => list.addItem()}
        onClear={() => store.clear()}
      />
    ) : null;
  }
  // Items have no names, so their position is the key. When item 1 of three is removed, the former
  // item 2 is drawn by the row with key 1, which then receives its store and index.
  const drawItem = (item: ValueWidgetStore, index: number) => (
    <ItemRow
      key={index}
      list={list}
      item={item}
      index={index}
      label={label}
      level={siblingLevel(level, index === items.length - 1)}
      canEdit={canEdit}
    />
  );
  return <FirstRows items={items} draw={drawItem} />;
}

interface ItemRowProps {
  readonly list: ArrayValue;
  readonly item: ValueWidgetStore;
  readonly index: number;
  readonly label: string;
  readonly level: string;
  readonly canEdit: boolean;
}

function ItemRow({ list, item, index, label, level, canEdit }: ItemRowProps) {
  const words = useDesignerTexts();
  const expansion = useExpansion(item);
  // Labels build up with depth and count from 0, like the prefix at the arrow. Under the label
  // "a", item 2 is "a 2", and the first item of a list inside it is "a 2 0".
  const itemLabel = `${label} ${index}`;
  return (
    <>
      <HandleRow
        valueOnly
        level={level}
        isLast={level.endsWith(" ")}
        {...expansion}
        arrowPrefix={`${index}.`}
        value={<ValueWidget store={item} label={itemLabel} showsError />}
        actions={[
          addAction(words("handleEditor.addItem"), canEdit, () => list.addItem(index)),
          removeAction(words("delete"), canEdit, () => list.removeItem(index)),
        ]}
      />
      {expansion.expanded && <ValueRows store={item} label={itemLabel} level={`${level} `} />}
    </>
  );
}
