/*
 * Looks for a widget that fits the schema of an input and runs its code as the editor. The lookup
 * is derived from the schema and the workspace's widgets, so the editor changes with them. The
 * code gets its place and name as plain fields and the state of the input as cells, and hands back
 * buttons through onActions. Without a widget no editor is passed on, and WidgetSection is left to
 * draw its own.
 */
import { type ComponentProps, useContext, useMemo, useState } from "react";
import { derive } from "#/base/cell";
import { equalData } from "#/base/equality";
import { booleanOf, recordOf } from "#/base/read-fields";
import { DesignerStore } from "#/pages/designer/core/designer-store";
import type { CanvasNodeStore } from "#/pages/designer/core/graph/canvas-node-store";
import { NodeStore } from "#/pages/designer/core/graph/node-store";
import type { SectionAction } from "#/pages/designer/handles/sections/section-card";
import { WidgetSection } from "#/pages/designer/handles/sections/widget-section";
import { absent$ } from "#/pages/flow/handles/handle-source";
import type { PackageMeta } from "#/pages/flow/model/package/package-meta";
import { findInputWidget } from "#/pages/flow/workspace/input-widgets";
import { ThemeContext } from "#/pages/kit/theme/theme-context";
import { useValue } from "#/pages/kit/use-value";
import { useAnyDesigner } from "../designer-context";
import { fileRoomOf } from "../package-code/file-room";
import { PackageCodeView } from "../package-code/package-code-view";
import { withoutNewReferences } from "../package-code/without-new-references";
import type { SectionViewProps } from "./section-view";

type Widget = ComponentProps<typeof WidgetSection>["section"] & {
  readonly content: { readonly owner: PackageMeta };
};

/** An input whose editor a package brings. Where the package isn't there, the usual one stands in. */
export function WidgetSectionView({ node, section }: SectionViewProps) {
  const own = section as Widget;
  const designer = useAnyDesigner();
  const { row, inputs, owner } = own.content;
  const theme = useContext(ThemeContext)!;
  const [actions, setActions] = useState<readonly SectionAction[]>([]);
  const { workspace } = designer.services.project;
  const { language$ } = designer.services.handles;
  const widget$ = useMemo(
    () =>
      derive(() => {
        const { schema$ } = row.context;
        // Both values are read inside derive, so a change to either repeats the search. equalData
        // compares the results by content: an equal widget in a new object doesn't count as a
        // change.
        return findInputWidget(workspace.packageMeta, workspace.$.inputWidgets.value, {
          owner,
          schema: schema$.value,
        });
      }, equalData),
    [workspace, owner, row],
  );
  const widget = useValue(widget$);
  // For an input "url" on a node of a flow this gives flowPath, nodeId, the handle "url" and a
  // store with the name "url". The names of the cells below that start with "store." belong to the
  // same store.
  const fields = useMemo(
    () => ({ ...placeOf(designer, node), handle: row.name, store: { name: row.name } }),
    [designer, node, row],
  );
  // Memoised, as onActions sets state here and so renders this view again; the code then keeps the
  // same cells. Value, schema and nullable go through the guard of the file room, the last two
  // with a reader for the shape they must have. The others are passed on directly. value$ is taken
  // to be there, so a row without it must not come this far.
  const cells = useMemo(() => {
    const { value$, schema$, nullable$ } = row.context;
    const room = fileRoomOf(designer);
    return {
      allHandleNames: inputs.$.allHandleNames,
      dark: theme.$.darkMode,
      "store.value$": room.guard(withoutNewReferences(value$!, schema$)),
      "store.schema$": room.guard(withoutNewReferences(schema$), recordOf),
      "store.nullable$": room.guard(nullable$, booleanOf),
      "store.reference$": row.isConnected$,
      "store.displayDescription$": row.source.displayDescription$ ?? absent$,
      "store.error$": row.error$,
      "store.lang$": language$,
    };
  }, [designer, inputs, row, theme, language$]);
  // The buttons stay in the state after a widget has gone, so they are passed on only while there
  // is one.
  return (
    <WidgetSection
      section={own}
      actions={widget ? actions : []}
      editor={
        widget && (
          <PackageCodeView
            path={widget.path}
            exportName={widget.name}
            fields={fields}
            cells={cells}
            onActions={setActions}
          />
        )
      }
    />
  );
}

/** Tells the code of a package where its input stands: in a flow, or in a block by itself. */
function placeOf(designer: ReturnType<typeof useAnyDesigner>, node: CanvasNodeStore) {
  if (!(designer instanceof DesignerStore)) return { blockPath: designer.block.manifestPath };
  const { manifestPath } = designer.flow;
  // Inputs of the flow as a whole sit on the designer's own node. There the flow counts as a
  // block, so its manifest goes out as blockPath and without a nodeId.
  if (node === designer.self) return { blockPath: manifestPath };
  return { flowPath: manifestPath, nodeId: node instanceof NodeStore ? node.nodeId : undefined };
}
