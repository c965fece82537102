import { DesignerCanvas } from "#/pages/designer/canvas/designer-canvas";
import { TaskBlockCanvas } from "#/pages/designer/canvas/task-block-canvas";
import { SectionViewsContext } from "#/pages/designer/canvas/sections/section-view";
import { sectionViews } from "#/pages/designer/canvas/sections/section-views";
import { EmptyState } from "#/pages/kit/empty-state";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import styles from "./editor-pane.module.css";
import type { OpenIde } from "./open-ide";
import { RunPanel } from "./run-panel";

/** The designer of the manifest that is in view, and what runs it. */
export function EditorPane({ open }: { readonly open: OpenIde }) {
  const t = useTranslate();
  const { designers, ide, project } = open;
  const path = useValue(ide.focusedResource$);
  const meta = path === undefined ? undefined : project.workspace.findManifest(path);
  if (!meta) {
    return <EmptyState icon="i-carbon:3d-curve-auto-colon" title={t("webIde.selectSharedBlock")} />;
  }
  return (
    <div className={styles.pane}>
      <SectionViewsContext value={sectionViews}>
        <div className={styles.canvas}>
          {meta.manifestType === "task" ? (
            <TaskBlockCanvas key={path} designer={designers.openTaskBlock(meta)} />
          ) : (
            <DesignerCanvas key={path} designer={designers.open(meta)} />
          )}
        </div>
      </SectionViewsContext>
      {meta.manifestType === "subflow" && (
        <RunPanel key={path} projectId={project.project.projectId} block={meta} />
      )}
    </div>
  );
}
