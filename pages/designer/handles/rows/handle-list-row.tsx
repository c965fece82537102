/*
 * Draws one handle of a node: its dot, grip, name, type, value, settings and null box, with rows
 * for the type's description and for nested values below. What it displays is gathered by
 * `readRow` in one derived cell, and the results go to the child components as plain props. Edits
 * take the other way, through the row's store and its cells. Only whether the type is being
 * described is state of this component; whether the settings are open lies in a cell of the
 * source.
 */
import clsx from "clsx";
import { memo, useMemo, useState } from "react";
import { derive } from "#/base/cell";
import { shallowEqual } from "#/base/equality";
import { toCanvasHandleId } from "#/pages/designer/core/canvas-ids";
import { edgeKindOfSchema } from "#/pages/designer/core/edge-kind";
import { HandleDot } from "#/pages/designer/kit/handle-dot";
import { HandleRow } from "#/pages/designer/kit/handle-row";
import { tooltipProps } from "#/pages/designer/kit/tooltip-props";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import type { DropMark, EntryDrag } from "#/pages/flow/handles/entry-drag";
import { canEditSchema, canEditValue } from "#/pages/flow/handles/handle-context";
import type { HandleRowStore } from "#/pages/flow/handles/handle-row-store";
import type { AnyHandleList } from "#/pages/flow/model/handle-list";
import { isCustomWidgetSchema, widgetKindOf } from "#/pages/flow/model/widget-kind";
import { useValue } from "#/pages/kit/use-value";
import { useHandleEditor } from "../handle-editor-context";
import { HandleSettings, settingsTitle } from "../schema/handle-settings";
import { ValueWidget } from "../values/value-widget";
import { warningText } from "../values/warning-text";
import { DragGrip, dragOver } from "./drag-grip";
import { DropLine } from "./drop-line";
import { HandleName } from "./handle-name";
import { NullableBox } from "./nullable-box";
import { OutputType, TypeDescriptionRow } from "./output-type";
import { TypePicker } from "./type-picker";
import { useExpansion } from "./use-expansion";
import { ValueRows } from "./value-rows";
import valueStyles from "../values/value-widget.module.css";
import styles from "./handle-list-row.module.css";

interface HandleListRowProps {
  readonly list: AnyHandleList;
  /**
   * Must stay the same object for the same handle: the derived cell below is built anew for every
   * other store.
   */
  readonly row: HandleRowStore;
  /** With it, the row can be moved. */
  readonly drag?: EntryDrag<HandleRowStore>;
  /** On which side a dragged row would come to stand. */
  readonly dropMark?: DropMark<unknown>["side"] | undefined;
}

/** A handle of a node: its name, what it takes and what it holds. */
export const HandleListRow = memo(function HandleListRow(props: HandleListRowProps) {
  // Through `memo`, a parent that draws again with the same list, store, drag and mark leaves this
  // row alone. Changes inside the store arrive by the subscription below instead, so a value read
  // from a cell with `peek` here would go stale.
  const { list, row, drag, dropMark } = props;
  const { name, source, context, widget } = row;
  const { hidesErrors = false } = useHandleEditor();
  const words = useDesignerTexts();
  // One subscription for all of it: a node may have hundreds of rows.
  const shown = useValue(useMemo(() => derive(() => readRow(row), shallowEqual), [row]));
  const { isFed, nullable, isSettingsOpen, canChangeType } = shown;
  // A fed handle shows the word for a reference in place of its value widget, so the expansion has
  // to know of it as well.
  const expansion = useExpansion(widget, isFed);
  // Toggled by the button in `OutputType` and read by the `TypeDescriptionRow` further down; it
  // lives here because the two stand in different rows.
  const [isDescribing, setDescribing] = useState(false);
  // One flag for the mark, the tooltip and the value widget, so that they agree. Errors stay
  // hidden where the editor asks for it, and where the value can't be edited here anyway.
  const showsErrors = !hidesErrors && canEditValue(context);
  // A side that the source names comes first. Without one, the kind rule "output" gives "out" and
  // any other rule gives "in".
  const side = source.dotSide ?? (source.kindRule === "output" ? "out" : "in");
  // Built once and placed by `side`, in the prefix for "in" and in the suffix for "out", so a row
  // has one dot and never two.
  const dot = (
    <HandleDot
      id={toCanvasHandleId(name, source.slotNodeId)}
      type={side === "in" ? "input" : "output"}
      kind={shown.edgeKind}
    />
  );
  // Undefined where the source has no cell for it, and then the row gets no settings action at
  // all.
  const openSettings = source.isSettingsOpen$ && (() => source.isSettingsOpen$!.set(!isSettingsOpen));

  return (
    <>
      {dropMark === "before" && <DropLine />}
      <HandleRow
        {...expansion}
        onDragOver={drag && ((event) => dragOver(event, drag, row))}
        prefix={
          <>
            {side === "in" && dot}
            {drag && source.role === "author" && <DragGrip drag={drag} entry={row} />}
          </>
        }
        name={<HandleName quiet list={list} row={row} />}
        value={
          <>
            <TypePicker row={row} type={shown.type} disabled={!canChangeType} />
            {!context.value$ && (
              <OutputType
                row={row}
                isDescribing={isDescribing}
                onDescribe={() => setDescribing(!isDescribing)}
              />
            )}
            {context.value$ && (
              <div
                className={clsx(valueStyles.place, showsErrors && shown.isWrong && styles.wrong)}
                {...tooltipProps(
                  showsErrors && shown.fault ? warningText(words, shown.fault) : undefined,
                  "top",
                )}
              >
                {isFed ? (
                  <span className={styles.connected}>{`<${words("inputHandleEditor.reference")}>`}</span>
                ) : (
                  <ValueWidget store={widget} label={name} showsError={showsErrors} />
                )}
              </div>
            )}
          </>
        }
        actions={
          openSettings && [
            {
              title: words(settingsTitle(source)),
              icon: "i-codicon:gear",
              "aria-pressed": isSettingsOpen,
              onClick: openSettings,
            },
          ]
        }
        suffix={
          <>
            <NullableBox row={row} isNullable={nullable} disabled={!canChangeType} />
            {side === "out" && dot}
          </>
        }
        beside={isSettingsOpen && <HandleSettings list={list} row={row} />}
      />
      {isDescribing && <TypeDescriptionRow row={row} isLast={!expansion.expanded} />}
      {expansion.expanded && <ValueRows store={widget} label={name} level=" " />}
      {dropMark === "after" && <DropLine />}
    </>
  );
});

/**
 * Runs inside `derive`, so each `.value` read here makes the row depend on that cell. Keep the
 * result flat: `shallowEqual` compares it field by field, and an object built anew in here would
 * count as a change every time.
 */
function readRow({ source, context, isFed$, error$ }: HandleRowStore) {
  // For a custom widget the type is the text under `ui:widget`, otherwise a system kind.
  // `TypePicker` looks for its current option by this very string.
  const schema = context.schema$.value;
  // Any error sets `isWrong`, but only a validation error gives a `fault`. A value can therefore
  // be marked as wrong without having a tooltip.
  const error = error$.value;
  return {
    type: isCustomWidgetSchema(schema) ? String(schema?.["ui:widget"]) : widgetKindOf(schema),
    edgeKind: edgeKindOfSchema(schema, source.executorName$?.value),
    nullable: context.nullable$.value,
    isFed: isFed$.value,
    isSettingsOpen: source.isSettingsOpen$?.value ?? false,
    /** That of a slot's handle is the slot's. */
    canChangeType: canEditSchema(context) && source.slotNodeId === undefined,
    isWrong: error !== undefined,
    /** A wrong type has no words here: the value says what it should be. */
    fault: error?.type === "validationError" ? error.message : undefined,
  };
}
