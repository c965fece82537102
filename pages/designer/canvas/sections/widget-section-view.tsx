import { type ComponentProps, useContext, useMemo, useState } from "react";
import { derive } from "#/base/cell";
import { equalData } from "#/base/equality";
import { NodeStore } from "#/pages/designer/core/graph/node-store";
import type { CardAction } from "#/pages/designer/handles/cards/section-card";
import { WidgetCard } from "#/pages/designer/handles/cards/widget-card";
import type { PackageMeta } from "#/pages/flow/model/package/package-meta";
import { findInputWidget } from "#/pages/flow/workspace/input-widgets";
import { ThemeContext } from "#/pages/kit/theme/theme-context";
import { useValue } from "#/pages/kit/use-value";
import { useDesigner } from "../designer-context";
import { PackageCodeView } from "../package-code/package-code-view";
import type { SectionViewProps } from "./section-view";

type WidgetSection = ComponentProps<typeof WidgetCard>["section"] & {
  readonly content: { readonly owner: PackageMeta };
};

/** An input whose editor a package brings. Where the package isn't there, the usual one stands in. */
export function WidgetSectionView({ node, section }: SectionViewProps) {
  const card = section as WidgetSection;
  const { flow, services } = useDesigner();
  const { row, inputs, owner } = card.content;
  const theme = useContext(ThemeContext)!;
  const [actions, setActions] = useState<readonly CardAction[]>([]);
  const { workspace } = services.project;
  const widget$ = useMemo(
    () =>
      derive(() => {
        const { schema$ } = row.context;
        return findInputWidget(workspace.packageMeta, workspace.$.inputWidgets.value, {
          owner,
          schema: schema$.value,
        });
      }, equalData),
    [workspace, owner, row],
  );
  const widget = useValue(widget$);
  const fields = useMemo(() => {
    const nodeId = node instanceof NodeStore ? node.nodeId : undefined;
    return { flowPath: flow.manifestPath, nodeId, handle: row.name, store: { name: row.name } };
  }, [flow, node, row]);
  const cells = useMemo(
    () => ({
      allHandleNames: inputs.$.allHandleNames,
      dark: theme.$.darkMode,
      "store.value$": row.context.value$!,
      "store.schema$": row.context.schema$,
      "store.nullable$": row.context.nullable$,
    }),
    [inputs, row, theme],
  );
  return (
    <WidgetCard
      section={card}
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
