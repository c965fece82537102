/*
 * Draws a section by running code at the path its content names, through PackageCodeView. The code
 * gets plain fields that say where it stands and live cells to read, and hands buttons back
 * through onActions; these go to ContentSection in front of a reload button. What the code
 * remembers lives outside React in one cell per section object, so it outlasts a reload.
 */
import { useMemo, useState } from "react";
import { cell, type Writable } from "#/base/cell";
import { oncePerObject } from "#/base/once-per-object";
import { executorOptions$ } from "#/pages/designer/blocks/executor-options";
import { NodeStore } from "#/pages/designer/core/graph/node-store";
import type { ContentSectionStore } from "#/pages/designer/core/sections/content-section-store";
import type { SectionAction } from "#/pages/designer/handles/sections/section-card";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { useDesigner } from "../designer-context";
import { fileRoomOf } from "../package-code/file-room";
import { PackageCodeView } from "../package-code/package-code-view";
import { withoutNewReferences } from "../package-code/without-new-references";
import { ContentSection } from "./content-section";
import type { SectionViewProps } from "./section-view";

/** What the code of each section remembers, also while the section is folded. */
const stateOf = oncePerObject<object, Writable<unknown>>(() => cell<unknown>(undefined));

/** What a block draws on its nodes by code of its own. */
export function CustomRenderSectionView({ node, section }: SectionViewProps) {
  const own = section as ContentSectionStore<"customRender", { readonly path: string }>;
  const words = useDesignerTexts();
  const designer = useDesigner();
  const { flow } = designer;
  const [loads, setLoads] = useState(0);
  const [actions, setActions] = useState<readonly SectionAction[]>([]);
  const meta = node instanceof NodeStore ? node.meta : undefined;
  const fields = useMemo(() => ({ flowPath: flow.manifestPath, nodeId: meta?.nodeId }), [flow, meta]);
  // Memoised so that a render caused by onActions passes on the same cells. A node that isn't a
  // NodeStore has no meta: the spread then adds nothing, and the code gets state$ alone.
  const cells = useMemo(
    () => ({
      state$: stateOf(section),
      ...(meta && {
        executorOptions$: fileRoomOf(designer).guard(withoutNewReferences(executorOptions$(meta))),
      }),
    }),
    [designer, section, meta],
  );
  const reload = {
    title: words("widgetAction.reload"),
    icon: "i-codicon:refresh",
    // The count is the key of PackageCodeView, so going from 0 to 1 makes React drop the mounted
    // view and mount a fresh one.
    onClick: () => setLoads(loads + 1),
  };
  return (
    <ContentSection section={own} title={words("customRender")} actions={[...actions, reload]}>
      <PackageCodeView
        key={loads}
        path={own.content.path}
        fields={fields}
        cells={cells}
        onActions={setActions}
      />
    </ContentSection>
  );
}
