/*
 * Shows the manifest whose path is focused in the IDE, or says why there is none to show. The path
 * leads to a manifest through a derived cell, and that leads to a designer canvas, with a run
 * panel above it for the project's own subflows. A manifest that can't be read gets a message and
 * a button instead, which sets `editingFile$` to its path. Notes about the project's state stay
 * below, whatever is in view.
 */
import { useEffect, useMemo, useRef, useState } from "react";
import { useLocation } from "react-router";
import { derive } from "#/base/cell";
import { shownLine } from "#/base/foreign-text/shown-line";
import type { CloudProject } from "#/pages/client/cloud-project";
import { DesignerCanvas } from "#/pages/designer/canvas/designer-canvas";
import { SectionViewsContext } from "#/pages/designer/canvas/sections/section-view";
import { sectionViews } from "#/pages/designer/canvas/sections/section-views";
import { TaskBlockCanvas } from "#/pages/designer/canvas/task-block-canvas";
import { ReplacedTextContext } from "#/pages/designer/kit/replaced-text";
import type { FlowLike, SharedBlockMeta } from "#/pages/flow/model/package/shared-block";
import { TooLongError } from "#/pages/flow/model/yaml/too-long-error";
import { Button } from "#/pages/kit/button";
import { EmptyState } from "#/pages/kit/empty-state";
import { Note } from "#/pages/kit/note";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { goOnAt } from "#/pages/kit/way-back";
import { useWebStore } from "#/pages/session/web-store-provider";
import type { PageTranslate } from "#/texts/page-texts";
import { blockRunsOf } from "./block-run";
import { BlockDialog } from "./blocks/block-dialog";
import { GoneNote } from "./gone-note";
import type { Ide } from "./ide";
import type { OpenIde } from "./open-ide";
import { placeOfField } from "./place-of-field";
import { ProjectLostValues } from "./project-lost-values";
import { RunPanel } from "./run-panel";
import { UnsavedNote } from "./unsaved-note";
import { useOpenedCanvas } from "./use-opened-canvas";
import styles from "./editor-pane.module.css";

interface EditorPaneProps {
  readonly open: OpenIde;
  /** The project had been deleted elsewhere, and goes on as this one. */
  readonly onKept: (project: CloudProject) => void;
}

/** The manifest that is in view. */
export function EditorPane({ open, onKept }: EditorPaneProps) {
  const t = useTranslate();
  const { workspace } = open.project;
  const path = useValue(open.ide.focusedResource$);
  // Undefined both when nothing is focused and when the focused path has no manifest. The markup
  // tells these apart by `path`: without one it shows the empty state, with one the missing
  // manifest.
  const meta$ = useMemo(() => derive(() => path && workspace.findManifest(path)), [workspace, path]);
  const meta = useValue(meta$);
  const isEmpty = useValue(workspace.packageMeta.subflowBlocks.byName.$).size === 0;
  const [isNaming, setIsNaming] = useState(false);
  // The state of a location is null when a navigation brings none, hence the empty object.
  const { isNew = false } = (useLocation().state ?? {}) as { readonly isNew?: boolean };
  // Used as the key of the pane, so each new count mounts the pane afresh and drops the state it
  // held.
  const focusCount = useValue(open.ide.focusCount$);
  // Decides which note stands below: the one for a project that is gone replaces the one about
  // unsaved changes.
  const isGone = useValue(open.project.project.isGone$);
  const frame = useRef<HTMLDivElement>(null);
  useOpenedCanvas(open.ide, frame);
  // The button exists only while no path is focused and the project has no subflow blocks, so this
  // is null at other times.
  const beginning = useRef<HTMLButtonElement>(null);
  // Runs after the first render and when `isNew` changes, but not when the button appears later. A
  // new project that already has a block or a focused path leaves the focus alone.
  useEffect(() => {
    // The dialog that has named the project may still be open.
    if (isNew && beginning.current) goOnAt(beginning.current);
  }, [isNew]);
  return (
    <div ref={frame} className={styles.frame}>
      {path && !meta && <MissingManifest ide={open.ide} path={path} />}
      {meta && (
        <>
          <PackageFault open={open} />
          <ManifestPane key={focusCount} open={open} meta={meta} />
        </>
      )}
      {!path && (
        <EmptyState
          icon="i-carbon:3d-curve-auto-colon"
          title={t(isEmpty ? "webIde.noBlocks" : "webIde.selectSharedBlock")}
          action={
            isEmpty && (
              <Button
                ref={beginning}
                variant="primary"
                icon="i-hugeicons:add-01"
                onClick={() => setIsNaming(true)}
              >
                {t("webIde.createBlock")}
              </Button>
            )
          }
        >
          {isEmpty && t("webIde.noBlocksHint")}
        </EmptyState>
      )}
      {/* The assistant may write a first block while people name theirs. */}
      {isNaming && <BlockDialog open={open} onClose={() => setIsNaming(false)} />}
      {/* Below, so that nothing on the canvas moves when they come. */}
      <div className={styles.notes}>
        {isGone ? (
          <GoneNote files={open.project.project} onKept={onKept} />
        ) : (
          <UnsavedNote open={open.project} />
        )}
        <ProjectLostValues open={open.project} />
      </div>
    </div>
  );
}

/** Somebody else has deleted it, or the package that brought it. */
function MissingManifest({ ide, path }: { readonly ide: Ide; readonly path: string }) {
  // The button closes the path, because no manifest is left to close it from.
  const t = useTranslate();
  return (
    <EmptyState
      icon="i-hugeicons:alert-02"
      title={t("designer.manifestNotFound")}
      action={<Button onClick={() => ide.closeResource(path)}>{t("close")}</Button>}
    >
      {path}
    </EmptyState>
  );
}

/** Nothing can be written into a package's manifest while that can't be read: neither packages nor the order of blocks. */
function PackageFault({ open: { ide, project } }: { readonly open: OpenIde }) {
  const t = useTranslate();
  const { manifest, packagePath } = project.workspace.packageMeta;
  // This is the package's own manifest, not the one in view, so the note can stand above a block
  // that reads well.
  const error = useValue(manifest.error$);
  if (!error) return null;
  const viewText = (
    <Button small onClick={() => ide.editingFile$.set(packagePath)}>
      {t("designer.viewManifest")}
    </Button>
  );
  return (
    <Note tone="danger" title={packagePath} action={viewText}>
      {unreadableText(error, t)}
    </Note>
  );
}

/** Why a manifest can't be read. Its parser may repeat a word of any length. */
const unreadableText = (error: Error, t: PageTranslate): string =>
  error instanceof TooLongError ? t("designer.manifestTooLong") : shownLine(error.message);

interface ManifestPaneProps {
  readonly open: OpenIde;
  readonly meta: FlowLike | SharedBlockMeta;
}

/** The designer of a manifest, and what runs it; its text while that can't be read. */
function ManifestPane({ open, meta }: ManifestPaneProps) {
  // Hooks and early returns share this function, so every hook must stay above the return for an
  // error. Otherwise their number would change when a manifest becomes unreadable.
  const t = useTranslate();
  const { designers, ide, project } = open;
  const { projectId } = project.project;
  // The runs come from the web store rather than from this pane, so mounting the pane anew doesn't
  // by itself create another holder of runs. A run is looked up by project and manifest path
  // together.
  const runs = blockRunsOf(useWebStore());
  const { manifestPath, manifest } = meta;
  const error = useValue(manifest.error$);
  // Returning here means that no designer is opened for a manifest that can't be read. Once the
  // error clears, the next render goes on to the canvas.
  if (error) {
    const viewText = (
      <Button onClick={() => ide.editingFile$.set(manifestPath)}>{t("designer.viewManifest")}</Button>
    );
    return (
      <EmptyState icon="i-hugeicons:alert-02" title={manifestPath} action={viewText}>
        {unreadableText(error, t)}
      </EmptyState>
    );
  }
  // Joins the replaced text with the place of its field, which is worked out from the element and
  // this manifest's path. Fields inside the canvas reach it through the context below.
  const tellReplaced = (value: string, field: Element) =>
    project.project.tellReplaced({ ...placeOfField(field, manifestPath), value });
  // The manifest's type picks the canvas: "task" gets the one for task blocks, and everything else
  // goes to the designer for flows. The run panel asks for more, namely a subflow in a writable
  // package, so a subflow from a package that isn't writable has a canvas but no panel.
  return (
    <div className={styles.pane}>
      {/* The cloud looks for a block in the project alone. */}
      {meta.manifestType === "subflow" && meta.packageMeta.writable && (
        <RunPanel projectId={projectId} block={meta} run={runs.of(projectId, manifestPath)} />
      )}
      <SectionViewsContext value={sectionViews}>
        <ReplacedTextContext value={tellReplaced}>
          <div className={styles.canvas}>
            {meta.manifestType === "task" ? (
              <TaskBlockCanvas designer={designers.openTaskBlock(meta)} />
            ) : (
              <DesignerCanvas designer={designers.open(meta)} />
            )}
          </div>
        </ReplacedTextContext>
      </SectionViewsContext>
    </div>
  );
}
