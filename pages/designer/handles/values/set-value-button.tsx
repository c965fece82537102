/*
 * Draws a button in place of an editor that cannot show the present value. A click either opens
 * the path dialog, where `usePathDialog` offers one, or starts the value afresh in the store so
 * that an editor can take over. The label shows what is there now, and the title says why it
 * doesn't fit.
 */
import type { MouseEvent } from "react";
import { DesignerButton } from "#/pages/designer/kit/designer-button";
import { MiniButton } from "#/pages/designer/kit/mini-button";
import { NullValue } from "#/pages/designer/kit/null-value";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import type { ValueFit } from "#/pages/flow/handles/shown-value";
import { factsOf } from "#/pages/flow/model/widget-kind";
import { useTranslate } from "#/pages/kit/use-translate";
import { addFirstPart, goOnEditing } from "./go-on-editing";
import { usePathDialog } from "./use-path-dialog";
import type { ValueEditorProps } from "./value-editor";
import { lineText } from "./value-text";

interface SetValueButtonProps extends ValueEditorProps {
  readonly fit: Exclude<ValueFit, "fits" | "lacksOptions">;
  readonly showsError: boolean;
}

/** Stands for a value that is null, unset or of another type, until the user sets one that fits. */
export function SetValueButton({ fit, showsError, ...props }: SetValueButtonProps) {
  const { store, kind, value, isNullable, disabled, onClear } = props;
  const words = useDesignerTexts();
  const t = useTranslate();
  // Undefined for kinds other than file, save and dir, and where the surroundings offer no dialog;
  // the main button then runs `begin`.
  const choosePath = usePathDialog(props);
  const isNull = fit === "null";
  // Undefined and the empty string both give an empty line, and so show the words for an unset
  // value.
  const text = lineText(value) || `<${words("inputHandleEditor.valueUnset")}>`;
  // The store is reset before a first part is added, so that the part goes into the new value and
  // not the old one.
  const begin = ({ currentTarget }: MouseEvent<HTMLElement>) => {
    store.reset();
    addFirstPart(store);
    goOnEditing(currentTarget);
  };
  // An unset value turns red only with `showsError`, a wrong one such as 5 for a string at once,
  // and an accepted null not at all.
  return (
    <>
      <DesignerButton
        variant={!isNull && (showsError || value !== undefined) ? "danger" : undefined}
        disabled={disabled}
        aria-label={`${props.label}: ${isNull ? "null" : text}`}
        title={
          isNull ? undefined : words(`inputHandleEditor.${fit}`, { expected: factsOf(kind).valueType ?? "" })
        }
        titlePlacement="bottom"
        onClick={choosePath ? () => void choosePath() : begin}
        onClear={isNullable && !isNull ? onClear : undefined}
      >
        {isNull ? <NullValue /> : text}
      </DesignerButton>
      {choosePath && !disabled && <MiniButton label={t("edit")} icon="i-codicon:edit" onClick={begin} />}
    </>
  );
}
