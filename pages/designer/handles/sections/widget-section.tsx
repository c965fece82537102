/*
 * Draws one input as a foldable card with its dot, drag grip, settings button and editor. The row
 * supplies the state through cells, and the list it belongs to is needed for dragging and for the
 * settings. The drag store is shared by the sections of one list, so a mark set while hovering
 * over one card makes just that card draw a drop line. A connected input shows a reference label
 * and stays folded, since its value comes from elsewhere.
 */
import type { ReactNode } from "react";
import { toCanvasHandleId } from "#/pages/designer/core/canvas-ids";
import { edgeKindOfSchema } from "#/pages/designer/core/edge-kind";
import type { ContentSectionStore } from "#/pages/designer/core/sections/content-section-store";
import type { HandleSectionStore } from "#/pages/designer/core/sections/handle-section-store";
import { HandleDot } from "#/pages/designer/kit/handle-dot";
import { HandleRow } from "#/pages/designer/kit/handle-row";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { canEditValue } from "#/pages/flow/handles/handle-context";
import type { HandleRowStore } from "#/pages/flow/handles/handle-row-store";
import { uiOptionsOf } from "#/pages/flow/model/ui-options";
import { useValue } from "#/pages/kit/use-value";
import { useHandleEditor } from "../handle-editor-context";
import { DragGrip, dragOver } from "../rows/drag-grip";
import { DropLine } from "../rows/drop-line";
import { HandleSettings } from "../schema/handle-settings";
import { ValueLabel } from "../values/value-label";
import { ValueWidget } from "../values/value-widget";
import { type SectionAction, SectionCard } from "./section-card";
import { widgetDragOf } from "./widget-drag";

interface WidgetSectionProps {
  /**
   * The row has to belong to these inputs, because drag and settings look it up there.
   */
  readonly section: ContentSectionStore<
    "inputHandle",
    { readonly inputs: HandleSectionStore; readonly row: HandleRowStore }
  >;
  /** What the package draws; without it, the usual editor for such values. */
  readonly editor?: ReactNode;
  /** The buttons that come with it. */
  readonly actions?: readonly SectionAction[];
}

/** An input whose editor a package brings. */
export function WidgetSection({ section, editor, actions = [] }: WidgetSectionProps) {
  const { inputs, row } = section.content;
  const { name, source, context, widget } = row;
  const words = useDesignerTexts();
  // Outside an editor that says otherwise, errors are shown.
  const { hidesErrors = false } = useHandleEditor();
  // Gives the same drag for the same inputs, so a drag begun on one card can be dropped on
  // another.
  const drag = widgetDragOf(inputs);
  const mark = useValue(drag.mark$);
  const schema = useValue(context.schema$);
  // A connection folds the card and takes its toggle away but leaves collapsed$ alone, so the card
  // returns to its former state once the connection is gone.
  const isFed = useValue(row.isFed$);
  // Marks the card as wrong under three conditions: errors aren't hidden, the value can be edited
  // in this context, and there is an error.
  const error = useValue(row.error$);
  const isFolded = useValue(section.collapsed$);
  // Sections are made of rows that have both.
  const description = useValue(source.displayDescription$!);
  const isSettingsOpen = useValue(source.isSettingsOpen$!);
  // The name follows in brackets, so a schema titled "Size" on the input "size_1" reads "Size
  // (size_1)".
  const title = uiOptionsOf(schema).title ?? words("handleEditor.inputHandle");
  // The mark names one row and a side of it. Other sections get undefined here and draw no line.
  const side = mark?.entry === row ? mark.side : undefined;
  return (
    <>
      {side === "before" && <DropLine />}
      <SectionCard
        type="inputHandle"
        icon={isFolded || isFed ? "i-codicon:chevron-right" : "i-codicon:chevron-down"}
        title={`${title} (${name})`}
        titleSuffix={isFed && <ValueLabel>{words("inputHandleEditor.reference")}</ValueLabel>}
        help={description}
        isFolded={isFolded || isFed}
        onToggle={isFed ? undefined : () => section.collapsed$.set(!isFolded)}
        isWrong={!hidesErrors && canEditValue(context) && error !== undefined}
        onDragOver={(event) => dragOver(event, drag, row)}
        onDrop={() => drag.drop()}
        prefix={
          <>
            <HandleDot
              id={toCanvasHandleId(name)}
              type={source.dotSide === "out" ? "output" : "input"}
              kind={edgeKindOfSchema(schema)}
            />
            {source.role === "author" && <DragGrip drag={drag} entry={row} />}
          </>
        }
        actions={[
          ...actions,
          {
            title: words("inputHandleEditor.configPanelTitle"),
            icon: "i-codicon:gear",
            active: isSettingsOpen,
            // The panel's state lives in the source, not in this component, so other views of the
            // row can open or close it too.
            onClick: () => source.isSettingsOpen$!.set(!isSettingsOpen),
          },
        ]}
        suffix={isSettingsOpen && <HandleSettings list={inputs} row={row} />}
      >
        {editor ?? (
          <HandleRow
            valueOnly
            value={<ValueWidget store={widget} label={name} showsError={!hidesErrors} />}
          />
        )}
      </SectionCard>
      {side === "after" && <DropLine />}
    </>
  );
}
