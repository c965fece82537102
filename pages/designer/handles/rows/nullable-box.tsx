import { batch } from "#/base/cell";
import { DesignerCheckbox } from "#/pages/designer/kit/designer-checkbox";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { canEditValue } from "../model/handle-context";
import type { HandleRowStore } from "../model/handle-row-store";

interface NullableBoxProps {
  readonly row: HandleRowStore;
  readonly isNullable: boolean;
  readonly disabled: boolean;
}

/** Whether a handle may be left empty on purpose. A click with the right button also empties it. */
export function NullableBox({ row: { context, nullable$ }, isNullable, disabled }: NullableBoxProps) {
  const words = useDesignerTexts();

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
      disabled={disabled}
      label={words("inputHandleEditor.nullable")}
      onChange={change}
      onContextMenu={(event) => {
        event.preventDefault();
        if (!disabled) nullable$.set(true);
        if (nullable$.peek() && canEditValue(context)) context.value$?.set(null);
      }}
    />
  );
}
