import { useState } from "react";
import { DesignerCanvas } from "#/pages/designer/canvas/designer-canvas";
import { SectionViewsContext } from "#/pages/designer/canvas/sections/section-view";
import { sectionViews } from "#/pages/designer/canvas/sections/section-views";
import { useValue } from "#/pages/kit/use-value";
import { Button } from "#/pages/kit/button";
import { useTranslate } from "#/pages/kit/use-translate";
import type { OpenIde } from "./open-ide";
import { RunPanel } from "./run-panel";

/** The designer of the manifest that is in view. */
export function EditorPane({ open }: { readonly open: OpenIde }) {
  const t = useTranslate();
  const [isRunOpen, setRunOpen] = useState(false);
  const { designers, ide, project } = open;
  const path = useValue(ide.focusedResource$);
  const meta = path && project.workspace.findManifest(path);
  if (!meta || meta.manifestType === "task") return null;
  return (
    <>
      <SectionViewsContext value={sectionViews}>
        <DesignerCanvas key={path} designer={designers.open(meta)} />
      </SectionViewsContext>
      <Button variant="primary" onClick={() => setRunOpen(!isRunOpen)}>
        {t("topbar.run")}
      </Button>
      {isRunOpen && meta.manifestType === "subflow" && (
        <RunPanel projectId={project.project.projectId} block={meta} />
      )}
    </>
  );
}
