import { batch } from "#/base/cell";
import { DesignerCheckbox } from "#/pages/designer/kit/designer-checkbox";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { useValue } from "#/pages/kit/use-value";
import { canEditValue } from "../model/handle-context";
import type { HandleRowStore } from "../model/handle-row-store";
import { useCanEditSchema } from "../values/value-editor";

/** Whether a handle may be left empty on purpose. A click with the right button also empties it. */
export function NullableBox({ row: { context, nullable$, source } }: { readonly row: HandleRowStore }) {
  const words = useDesignerTexts();
  const isNullable = useValue(nullable$);
  const canEdit = useCanEditSchema(context) && source.slotNodeId === undefined;

  function change(isAllowed: boolean): void {
    batch(() => {
      nullable$.set(isAllowed);
      const value = context.value$?.peek();
      if (isAllowed && value === undefined) context.value$?.set(null);
      if (!isAllowed && value === null) context.value$?.set(undefined);
    });
  }

  return (
    <DesignerCheckbox
      compact
      checked={isNullable}
      disabled={!canEdit}
      label={words("inputHandleEditor.nullable")}
      onChange={change}
      onContextMenu={(event) => {
        event.preventDefault();
        if (canEdit) nullable$.set(true);
        if (nullable$.peek() && canEditValue(context)) context.value$?.set(null);
      }}
    />
  );
}
