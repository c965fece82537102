/*
 * Opens a project by its id and shows either a skeleton, a failure or the editor. The editor lays
 * out the side column, the tools and the pane for the block in focus, and opens a dialog for a
 * file being edited. It works out from the widths of the side column and the run panel whether the
 * column has to fold, and reports the room it needs to its parent. It also ties the focus to the
 * stored last block, in both directions. A button in the tools leads to the agent's conversation,
 * which is created if need be.
 */
import clsx from "clsx";
import { type ReactNode, useEffect, useLayoutEffect, useRef, useState } from "react";
import { useNavigate } from "react-router";
import { cell } from "#/base/cell";
import { chatStoreOf } from "#/pages/chat/data/chat-store-of";
import type { CloudProject } from "#/pages/client/cloud-project";
import { PLACEHOLDER_CONVERSATION_TITLE } from "#/pages/client/records/conversation";
import { RequestError } from "#/pages/client/request-error";
import { webIdeProjectPath } from "#/pages/client/routes";
import { type FromWorkflowState, openWorkflowConversation } from "#/pages/client/workflow-conversation";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { Button } from "#/pages/kit/button";
import { EmptyState } from "#/pages/kit/empty-state";
import { IconButton } from "#/pages/kit/icon-button";
import { LoadFailure } from "#/pages/kit/load-failure";
import { ResizeHandle } from "#/pages/kit/resize-handle";
import { Skeleton } from "#/pages/kit/skeleton";
import { useAction } from "#/pages/kit/use-action";
import { useIsNarrower } from "#/pages/kit/use-is-narrower";
import { useIsShown } from "#/pages/kit/use-is-shown";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { useWebStore } from "#/pages/session/web-store-provider";
import { blockRunsOf } from "./block-run";
import { BlockExplorer } from "./blocks/block-explorer";
import { CodeDialog } from "./code-dialog";
import { Dependencies } from "./dependencies";
import { EditorPane } from "./editor-pane";
import { keepLastBlock, lastBlockOf } from "./last-block";
import { neededRoom } from "./needed-room";
import type { OpenIde } from "./open-ide";
import { projectsStoreOf } from "./projects-store";
import { ShownBlock } from "./shown-block";
import { isSideShown$, sideHeight$, sideWidth$, wantedSide$ } from "./side-panel";
import { useOpenIde } from "./use-open-ide";
import styles from "./project-view.module.css";

/**
 * Stands in for a run's panel while no block shows, because useValue has to be called in every
 * render. Being shared, it stays the same cell from one render to the next.
 */
const never$ = cell(false);

interface ProjectViewProps {
  readonly project: CloudProject;
  /** Leads to the other projects, where no list does. */
  readonly projectSwitch: ReactNode;
  /** Hears how much room the project needs for itself. */
  readonly onRoom: (width: number) => void;
}

/** One project of the user, to be edited. */
export function ProjectView(props: ProjectViewProps) {
  const { project, projectSwitch } = props;
  const opening = useOpenIde(project.id);
  // An open project brings its own place for the switch, among the editor's tools. The other two
  // states show it above themselves.
  if (opening.kind === "open") return <ProjectEditor {...props} open={opening} />;
  return (
    <>
      {projectSwitch && <div className={styles.tools}>{projectSwitch}</div>}
      {opening.kind === "loading" ? <Skeleton /> : <NotOpened {...opening} />}
    </>
  );
}

function NotOpened({ error, retry }: { readonly error: unknown; readonly retry: () => void }) {
  const t = useTranslate();
  const projects = projectsStoreOf(useWebStore());
  // Only a 404 means that the project is gone, where trying again is no use. Any other error
  // offers a retry.
  const isGone = error instanceof RequestError && error.status === 404;
  if (!isGone) return <LoadFailure error={error} onRetry={retry} />;
  return (
    <EmptyState
      icon="i-hugeicons:alert-02"
      title={t("webIde.deletedElsewhere")}
      action={<Button onClick={() => void projects.load()}>{t("close")}</Button>}
    />
  );
}

interface ProjectEditorProps extends ProjectViewProps {
  readonly open: OpenIde;
}

/**
 * Lives only while the project is open, so it can read the cells of ide and project without asking
 * whether they are there.
 */
function ProjectEditor({ project, open, projectSwitch, onRoom }: ProjectEditorProps) {
  const t = useTranslate();
  // Needed once the files of a deleted project have been kept as new. That step replaces the entry
  // in the history, so going back does not lead to the deleted project.
  const navigate = useNavigate();
  const place = useRef<HTMLDivElement>(null);
  const path = useValue(open.ide.focusedResource$);
  const runs = blockRunsOf(useWebStore());
  // Each block has a run of its own, so moving to another block can open or close the run panel
  // and with it fold the side column.
  const run = path === undefined ? undefined : runs.of(project.id, path);
  const isRunOpen = useValue(run?.isPanelOpen$ ?? never$);
  const sideWidth = useValue(sideWidth$);
  const wantsSide = useValue(isSideShown$);
  // The blocks fold for what runs one, unless somebody wants to see both.
  const isNarrow = useIsNarrower(place, neededRoom({ side: sideWidth, isRunOpen }));
  // Stays on when the run panel closes, until the side is toggled again.
  const [wantsBoth, setWantsBoth] = useState(false);
  // With a side of 240 and an open run, 240 + 600 + 400 = 1240 pixels are needed. In a place of
  // 1100 the column folds, and comes back when the run panel closes, since 840 are then enough.
  const isSideShown = wantsSide && (wantsBoth || !isRunOpen || !isNarrow);
  // Does not depend on whether the column has just folded for lack of room. Otherwise folding
  // would lower the very need that caused it.
  const needed = neededRoom({ side: useValue(wantedSide$), isRunOpen });
  // A layout effect, so the parent hears of it before the browser paints.
  useLayoutEffect(() => onRoom(needed), [onRoom, needed]);
  const edited = useValue(open.ide.editingFile$);
  // The effect below does not read this, but has to run again when it changes: in a project
  // without blocks there is nothing to show until the first one arrives.
  const hasBlocks = useValue(open.project.workspace.packageMeta.subflowBlocks.byName.$).size > 0;
  // With nothing in focus, at the start or after the shown block was deleted, the last block is
  // shown, or the first one listed. With a block in focus, its path is stored unless it is already
  // the one that would be found. Since show sets the path to just that one, the next pass stores
  // nothing and the two do not chase each other.
  useEffect(() => {
    const former = lastBlockOf(open.project);
    if (path === undefined) {
      if (former) open.ide.show(former);
    } else if (path !== former) keepLastBlock(open.project, path);
  }, [open, path, hasBlocks]);

  // Goes by what is seen and not by the stored wish. If the column has folded for a run, the wish
  // is still true. A click then leaves it so and sets wantsBoth, which brings the column back
  // beside the run. Hiding it clears both.
  function toggleSide(): void {
    isSideShown$.set(!isSideShown);
    setWantsBoth(!isSideShown && isRunOpen);
  }

  return (
    <div ref={place} className={styles.project}>
      {isSideShown && <SideColumn open={open} />}
      <div className={styles.editor}>
        <div className={styles.tools}>
          {projectSwitch}
          <IconButton
            icon="i-hugeicons:sidebar-left"
            label={t(isSideShown ? "collapse" : "expand")}
            aria-expanded={isSideShown}
            onClick={toggleSide}
          />
          <ShownBlock open={open} projectName={project.name} />
          <AgentEditButton project={project} />
        </div>
        <EditorPane
          open={open}
          onKept={({ id }) => void navigate(webIdeProjectPath(id), { replace: true })}
        />
      </div>
      {edited !== undefined && <CodeDialog open={open} path={edited} />}
    </div>
  );
}

/**
 * Width and height live in cells outside the component, so they outlast the folding of the column
 * and a change of project.
 */
function SideColumn({ open }: { readonly open: OpenIde }) {
  const t = useTranslate();
  const width = useValue(sideWidth$);
  const height = useValue(sideHeight$);
  return (
    <>
      <div className={clsx(styles.side, designerClasses.noKey)} style={{ width }}>
        <BlockExplorer open={open} />
        <ResizeHandle
          inverse
          direction="vertical"
          label={t("webIde.dependencies.title")}
          offset={height}
          onChange={(next) => sideHeight$.set(next)}
        />
        <div className={styles.packages} style={{ height }}>
          <Dependencies open={open} />
        </div>
      </div>
      <ResizeHandle
        label={t("explorers.sharedBlock.title")}
        offset={width}
        onChange={(next) => sideWidth$.set(next)}
      />
    </>
  );
}

/** Leads to the conversation in which the agent edits the project. */
function AgentEditButton({ project }: { readonly project: CloudProject }) {
  const t = useTranslate();
  const navigate = useNavigate();
  // Asked only after the requests are done, by which time people may have left the page.
  const isShown = useIsShown();
  const webStore = useWebStore();
  const { isBusy, run } = useAction();

  // Reuses the project's conversation if it can still be found, and otherwise offers a way to
  // create one and store its id with the project. Errors go to run, which puts them into the
  // failure text.
  async function open(): Promise<string> {
    const { conversationStore } = chatStoreOf(webStore);
    const { conversationId } = project;
    // People may have deleted it since.
    const isThere = conversationId && (await conversationStore.findConversation(conversationId));
    // The conversation still bears the placeholder title, so it can take the project's name. A
    // title of any other kind is left alone.
    const isNameless =
      conversationStore.getConversation(conversationId ?? "")?.title === PLACEHOLDER_CONVERSATION_TITLE;
    if (isNameless) conversationStore.updateConversationProperty(conversationId!, { title: project.name });
    // Travels with the navigation as its state and not in the path, and tells the next page which
    // project people came from.
    const state: FromWorkflowState = { fromWorkflow: project.id };
    return openWorkflowConversation({
      projectId: project.id,
      conversationId: isThere ? conversationId : undefined,
      async createConversation() {
        // The id is known at once, but is handed on only when ready has resolved.
        const { id, ready } = conversationStore.createConversation(project.name);
        await ready;
        return id;
      },
      // This id is the one to be stored and hides the project's former one of the same name.
      persistConversationId: (conversationId) =>
        projectsStoreOf(webStore).update(project.id, { conversationId }),
      // If the button is no longer shown, people stay where they have gone meanwhile.
      navigate: (path) => isShown() && navigate(path, { state }),
    });
  }

  return (
    <Button
      small
      icon="i-hugeicons:ai-magic"
      busy={isBusy}
      onClick={() => void run(open, { failed: (error) => t("webIde.openAgentEditFailed", { error }) })}
    >
      {t("webIde.agentEdit")}
    </Button>
  );
}
