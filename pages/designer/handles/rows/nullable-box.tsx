/*
 * A checkbox for whether a handle accepts null. An ordinary change goes through the row's store,
 * while a right click writes the cells directly.
 */
import { DesignerCheckbox } from "#/pages/designer/kit/designer-checkbox";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { canEditValue } from "#/pages/flow/handles/handle-context";
import type { HandleRowStore } from "#/pages/flow/handles/handle-row-store";

interface NullableBoxProps {
  readonly row: HandleRowStore;
  readonly isNullable: boolean;
  readonly disabled: boolean;
}

/** Whether a handle may be left empty on purpose. A click with the right button also empties it. */
export function NullableBox({ row, isNullable, disabled }: NullableBoxProps) {
  const { context } = row;
  const words = useDesignerTexts();

  return (
    <DesignerCheckbox
      compact
      checked={isNullable}
      disabled={disabled}
      label={words("inputHandleEditor.nullable")}
      onChange={(isAllowed) => row.allowNull(isAllowed)}
      onContextMenu={(event) => {
        event.preventDefault();
        if (!disabled) context.nullable$.set(true);
        // Peeks only after the write above, so a box just ticked by this click already counts.
        // When disabled, a box that was ticked before still lets the value become null; an
        // unticked one doesn't.
        if (context.nullable$.peek() && canEditValue(context)) context.value$?.set(null);
      }}
    />
  );
}
