import clsx from "clsx";
import { type DragEvent, memo } from "react";
import { cell } from "#/base/cell";
import { toCanvasHandleId } from "#/pages/designer/core/canvas-ids";
import { edgeKindOfSchema } from "#/pages/designer/core/edge-kind";
import { designerAttributes, designerClasses } from "#/pages/designer/core/page-markers";
import { DesignerInput } from "#/pages/designer/kit/designer-input";
import { HandleDot } from "#/pages/designer/kit/handle-dot";
import { HandleRow } from "#/pages/designer/kit/handle-row";
import { tooltipProps } from "#/pages/designer/kit/tooltip-props";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { useRenaming } from "#/pages/designer/kit/use-renaming";
import { useValue } from "#/pages/kit/use-value";
import { useHandleEditor } from "../handle-editor-context";
import { canEditValue } from "../model/handle-context";
import type { HandleRowStore } from "../model/handle-row-store";
import { useCanEditSchema } from "../values/value-editor";
import { ValueWidget } from "../values/value-widget";
import { warningText } from "../values/warning-text";
import styles from "./handle-list-row.module.css";
import { NullableBox } from "./nullable-box";
import { TypePicker } from "./type-picker";
import { useExpansion } from "./use-expansion";
import { ValueRows } from "./value-rows";

interface HandleListRowProps {
  readonly row: HandleRowStore;
  /** Why the handle can't have a name. */
  readonly refuse: (name: string) => string | undefined;
  readonly onRename: (name: string) => void;
  /** With it, the row can be dragged. */
  readonly onDragStart?: (event: DragEvent) => void;
  readonly onDragOver?: (event: DragEvent) => void;
  /** Where a dragged row would come to stand. */
  readonly dropMark?: "before" | "after";
}

const nothing$ = cell<undefined>(undefined);
const closed$ = cell(false);

/** A handle of a node: its name, what it takes and what it holds. */
export const HandleListRow = memo(function HandleListRow(props: HandleListRowProps) {
  const { row, refuse, onRename, onDragStart, onDragOver, dropMark } = props;
  const { name, source, context, widget } = row;
  const { hidesErrors = false } = useHandleEditor();
  const words = useDesignerTexts();
  const canEditSchema = useCanEditSchema(context);
  const isConnected = useValue(row.isConnected$);
  const nullable = useValue(row.nullable$);
  const description = useValue(source.displayDescription$ ?? nothing$);
  const isSettingsOpen = useValue(source.isSettingsOpen$ ?? closed$);
  const expansion = useExpansion(widget, isConnected);
  const renaming = useRenaming({ name, refuse, onRename });
  const error = useValue(row.error$);
  const showsErrors = !hidesErrors && canEditValue(context);
  // A wrong type has no words here: the value says what it should be.
  const fault = showsErrors && error?.type === "validationError" ? error.message : undefined;
  const side = source.dotSide ?? (source.kindRule === "output" ? "out" : "in");
  const dot = (
    <HandleDot
      id={toCanvasHandleId(name, source.slotNodeId)}
      type={side === "in" ? "input" : "output"}
      kind={edgeKindOfSchema(useValue(context.schema$), useValue(source.executorName$ ?? nothing$))}
    />
  );
  const openSettings = source.isSettingsOpen$ && (() => source.isSettingsOpen$!.set(!isSettingsOpen));

  return (
    <>
      {dropMark === "before" && <div className={styles.dropMark} />}
      <HandleRow
        {...expansion}
        onDragOver={onDragOver}
        prefix={
          <>
            {side === "in" && dot}
            {canEditSchema && onDragStart && (
              <i
                draggable
                className={clsx("i-material-symbols:drag-indicator", styles.grip, designerClasses.noDrag)}
                {...{ [designerAttributes.handle]: `h:${name}` }}
                onDragStart={onDragStart}
              />
            )}
          </>
        }
        name={
          <DesignerInput
            quiet
            aria-label={words("inputHandleEditor.handleName")}
            selects="click"
            title={description ? `${name}\n${description}` : name}
            readOnly={!canEditSchema}
            {...renaming}
          />
        }
        value={
          <>
            <TypePicker row={row} />
            {context.value$ && (
              <div
                className={styles.value}
                data-wrong={(showsErrors && error !== undefined) || undefined}
                {...tooltipProps(fault && warningText(words, fault), "top")}
              >
                {isConnected ? (
                  <span className={styles.connected}>{`<${words("inputHandleEditor.reference")}>`}</span>
                ) : (
                  <ValueWidget store={widget} isNullable={nullable} label={name} showsError={showsErrors} />
                )}
              </div>
            )}
          </>
        }
        actions={
          openSettings && [
            {
              title: words("inputHandleEditor.configPanelTitle"),
              icon: "i-codicon:gear",
              onClick: openSettings,
            },
          ]
        }
        suffix={
          <>
            <NullableBox row={row} />
            {side === "out" && dot}
          </>
        }
      />
      {expansion.expanded && <ValueRows store={widget} label={name} level=" " nullable={nullable} />}
      {dropMark === "after" && <div className={styles.dropMark} />}
    </>
  );
});
