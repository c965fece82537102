/*
 * Fills the place of the value for a handle that holds none, with a choice for the items of a list
 * and, on additional handles, a button that asks for the description row. The button merely calls
 * back: the caller keeps the open state and draws `TypeDescriptionRow` as a row of its own. What
 * is written there becomes the `description` setting of the handle's schema.
 */
import { useMemo } from "react";
import { DesignerButton } from "#/pages/designer/kit/designer-button";
import { DesignerInput } from "#/pages/designer/kit/designer-input";
import { HandleRow } from "#/pages/designer/kit/handle-row";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import type { HandleRowStore } from "#/pages/flow/handles/handle-row-store";
import { isAdditional } from "#/pages/flow/handles/handle-source";
import { schemaSetting } from "#/pages/flow/handles/schema-settings";
import { useValue } from "#/pages/kit/use-value";
import { ItemKindSelect } from "../values/item-kind-select";
import { useCanEditSchema } from "../values/value-editor";
import valueStyles from "../values/value-widget.module.css";

interface OutputTypeProps {
  readonly row: HandleRowStore;
  /**
   * Held by the caller, since the row it opens is a sibling of this one and not its child.
   */
  readonly isDescribing: boolean;
  readonly onDescribe: () => void;
}

/** What else is said of the type of a handle that holds no value: what a list consists of, and what it is for. */
export function OutputType({ row, isDescribing, onDescribe }: OutputTypeProps) {
  const words = useDesignerTexts();
  return (
    <div className={valueStyles.place}>
      <ItemKindSelect store={row.widget} />
      {isAdditional(row) && (
        <DesignerButton
          title={words("handleEditor.descButton")}
          titlePlacement="top"
          aria-label={words("handleEditor.descButton")}
          aria-expanded={isDescribing}
          active={isDescribing}
          prefix={<i className="i-mdi:playlist-edit" aria-hidden />}
          onClick={onDescribe}
        />
      )}
    </div>
  );
}

/** Stands below such a row, and above what its type consists of. */
export function TypeDescriptionRow({
  row,
  isLast,
}: {
  readonly row: HandleRowStore;
  /**
   * True while no value rows follow. It picks the blank level; otherwise "|" carries the tree line
   * on to them.
   */
  readonly isLast: boolean;
}) {
  const { context } = row;
  // The height belongs to the widget's store, so a size that was dragged is still there when the
  // row is closed and opened again.
  const { height$ } = row.widget;
  const words = useDesignerTexts();
  // Memoized so that `useValue` follows the same cell from one render to the next. An emptied
  // input writes undefined to it, not an empty string.
  const description$ = useMemo(() => schemaSetting(context.schema$, "description"), [context]);
  return (
    <HandleRow
      valueOnly
      resizable
      level={isLast ? " " : "|"}
      isLast={isLast}
      value={
        <DesignerInput
          multiline
          aria-label={words("handleEditor.descButton")}
          placeholder={words("handleEditor.schemaDescription")}
          value={useValue(description$)}
          readOnly={!useCanEditSchema(context)}
          height={useValue(height$)}
          maxHeight={300}
          onResize={(height) => height$.set(height)}
          onChange={(text) => description$.set(text || undefined)}
        />
      }
    />
  );
}
