/*
 * Lets an author choose the kind of the items of a list, and offers a button to clear the list.
 * The choice is written to the schema of the items, from which the shown kind follows.
 */
import { kindOptions } from "#/pages/designer/handles/kind-options";
import { ClearButton } from "#/pages/designer/kit/clear-button";
import { DesignerSelect } from "#/pages/designer/kit/designer-select";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import type { ArrayValue } from "#/pages/flow/handles/array-value";
import { canEditValue } from "#/pages/flow/handles/handle-context";
import { kindRules } from "#/pages/flow/handles/kind-menu";
import { createWidgetSchema } from "#/pages/flow/model/widget-schema";
import { useValue } from "#/pages/kit/use-value";
import { useCanEditSchema, type ValueEditorProps } from "./value-editor";
import styles from "./item-kind-select.module.css";

type ListProps = Pick<ValueEditorProps, "store">;

/** What the items of a list are. Outputs, which hold no value, have it too. */
export function ItemKindSelect(props: ListProps) {
  const contents = useValue(props.store.contents$);
  // The select is a component of its own because its hooks need a list. Contents that are missing
  // or no array draw nothing.
  return contents?.kind === "array" ? <KindSelect list={contents} {...props} /> : null;
}

function KindSelect({ list, store }: ListProps & { readonly list: ArrayValue }) {
  const words = useDesignerTexts();
  const isAuthor = useCanEditSchema(store.context);
  const kind = useValue(list.itemsWidgetType$);
  // An author loses the schema of the items as well as the value; others clear the value alone and
  // leave the definition as it is.
  const clear = () => {
    if (isAuthor) list.itemsSchema$.set(undefined);
    store.clear();
  };
  // An author can always clear. Others get the button only if there is a value cell, which outputs
  // lack, and they may edit it.
  return (
    <>
      <span className={styles.of}>{words("inputHandleEditor.widget.array.of")}</span>
      <DesignerSelect
        aria-label={words("inputHandleEditor.widget.array.itemType")}
        value={kind}
        options={kindOptions(words, kindRules.part)}
        onChange={(next) => list.itemsSchema$.set(createWidgetSchema(next, list.itemsSchema$.peek()))}
        disabled={!isAuthor}
      />
      {(isAuthor || (store.value$ && canEditValue(store.context))) && <ClearButton onClear={clear} />}
    </>
  );
}
