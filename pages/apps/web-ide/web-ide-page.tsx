/*
 * Shows the list of projects beside the one that the address names, or an empty page while there
 * are none. The projects and their state come from the store, which is loaded on mount and again
 * on each return to the page; useShownProject picks one of them and corrects the address. The
 * project's view reports how much room it needs, and where the page is too narrow for that and the
 * list, the list moves into a switch within the view.
 */
import { useEffect, useRef, useState } from "react";
import { useNavigate } from "react-router";
import { shownLine } from "#/base/foreign-text/shown-line";
import { noop } from "#/base/noop";
import type { CloudProject } from "#/pages/client/cloud-project";
import { pageSignals } from "#/pages/client/page-signals";
import { webIdeProjectPath } from "#/pages/client/routes";
import { Button } from "#/pages/kit/button";
import { EmptyState } from "#/pages/kit/empty-state";
import { InSteps } from "#/pages/kit/in-steps";
import { ListAndDetail, NoList } from "#/pages/kit/list-and-detail";
import { ListStatus } from "#/pages/kit/long-list/list-status";
import { useIsNarrower } from "#/pages/kit/use-is-narrower";
import { useIsShown } from "#/pages/kit/use-is-shown";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { useWebStore } from "#/pages/session/web-store-provider";
import { neededRoom, projectListWidth } from "./needed-room";
import { ProjectNameDialog } from "./project-name-dialog";
import { ProjectRow } from "./project-row";
import { ProjectSwitch } from "./project-switch";
import { ProjectView } from "./project-view";
import { projectsStoreOf } from "./projects-store";
import { wantedSide$ } from "./side-panel";
import { useShownProject } from "./use-shown-project";
import styles from "./web-ide-page.module.css";

/** Whoever has made a project goes on with its first block. */
const newProject = { isNew: true };

/** The user's workflow projects, and the one that the address names. */
export function PageWebIde() {
  const t = useTranslate();
  const navigate = useNavigate();
  const store = projectsStoreOf(useWebStore());
  const projects = useValue(store.projects$);
  const state = useValue(store.state$);
  const [isNaming, setIsNaming] = useState(false);
  const isShown = useIsShown();
  // Turns true once the first load of this page has ended, well or badly, and stays so.
  const [isListed, setListed] = useState(false);
  const place = useRef<HTMLElement>(null);
  // Of the project that opens it is known only that it will show its blocks: a list that folds later slips from the pointer.
  const [projectRoom, setProjectRoom] = useState(() =>
    neededRoom({ side: wantedSide$.peek(), isRunOpen: false }),
  );
  // The room is a guess from the stored side width until the project's view reports its own
  // through onRoom.
  const isListFolded = useIsNarrower(place, projectListWidth + projectRoom);
  useEffect(() => {
    void store.load().then(() => setListed(true));
    // Nobody tells what has been made on another device.
    return pageSignals.onReturn(() => void store.load());
  }, [store]);
  // The store may be ready from before this page was mounted, and stays ready while it loads
  // again. Without isListed, a project made elsewhere would be missing from that older list and be
  // taken for deleted before the answer comes.
  const shown = useShownProject(projects, isListed && state.kind === "ready");
  // The store lists everything in one answer and sets hasMore to false, so there is nothing more
  // to load.
  const source = { state, reload: () => store.load(), loadMore: noop };
  const open = ({ id }: CloudProject) => void navigate(webIdeProjectPath(id));
  const create = (
    <Button
      variant={projects.length > 0 ? "default" : "primary"}
      icon="i-hugeicons:add-01"
      onClick={() => setIsNaming(true)}
    >
      {t("webIde.create")}
    </Button>
  );
  const dialog = isNaming && (
    <ProjectNameDialog
      title={t("webIde.create")}
      action={t("webIde.new")}
      done={t("webIde.createSuccess")}
      failed="webIde.createFailed"
      onSubmit={async (name) => {
        // The store holds the project by the time this resolves, so the address that follows finds
        // it in the list. If it rejects, the page stays where it is.
        const project = await store.create(name);
        // Asked only after the wait: people may have left the page meanwhile and shouldn't be
        // pulled back.
        if (isShown()) void navigate(webIdeProjectPath(project.id), { state: newProject });
      }}
      onClose={() => setIsNaming(false)}
    />
  );

  // Holds while the first list is on its way, after it has failed and when there are no projects;
  // ListStatus gets the state to tell these apart. The dialog is the second child of main here and
  // below, so React keeps it mounted when the first project joins the list before onSubmit has
  // ended.
  if (projects.length === 0) {
    return (
      <main ref={place} className={styles.page}>
        <NoList isLoading={state.kind === "loading"}>
          <ListStatus source={source} isEmpty>
            <EmptyState icon="i-carbon:3d-curve-auto-colon" title={t("webIde.listEmpty")} action={create}>
              {t("webIde.listEmptyHint")}
            </EmptyState>
          </ListStatus>
        </NoList>
        {dialog}
      </main>
    );
  }
  // Drawn either beside the project or, once folded, inside its switch. Comparing objects is
  // enough to mark the current row, because the shown project is taken from this same array.
  const list = (
    <InSteps
      items={projects}
      lines={1.6}
      draw={(project) => (
        <ProjectRow key={project.id} project={project} current={project === shown} onOpen={open} />
      )}
    />
  );
  // The key gives each project a view of its own, so nothing kept in one view is carried over to
  // the next project.
  return (
    <main ref={place} className={styles.page}>
      <ListAndDetail
        isDetailOpen
        isListFolded={isListFolded}
        label={t("webIde.title")}
        head={create}
        list={list}
        detailLabel={shown && shownLine(shown.name)}
        width={projectListWidth}
      >
        {shown ? (
          <ProjectView
            key={shown.id}
            project={shown}
            onRoom={setProjectRoom}
            projectSwitch={
              isListFolded && (
                <ProjectSwitch name={shown.name}>
                  {create}
                  {list}
                </ProjectSwitch>
              )
            }
          />
        ) : (
          <div className={styles.nothing}>
            <ListStatus source={source} isEmpty>
              <EmptyState icon="i-carbon:3d-curve-auto-colon" title={t("webIde.previewEmpty")} />
            </ListStatus>
          </div>
        )}
      </ListAndDetail>
      {dialog}
    </main>
  );
}
