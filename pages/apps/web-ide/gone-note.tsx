/*
 * Shows a warning with one button that saves the open files as a new project through the projects
 * store, then hands that project to onKept. The store forgets the old project only when the note
 * goes away, and only after a successful save.
 */
import { useEffect, useRef } from "react";
import type { CloudProject } from "#/pages/client/cloud-project";
import type { ProjectStore } from "#/pages/flow/workspace/project/project-store";
import { Button } from "#/pages/kit/button";
import { Note } from "#/pages/kit/note";
import { useAction } from "#/pages/kit/use-action";
import { useTranslate } from "#/pages/kit/use-translate";
import { useWebStore } from "#/pages/session/web-store-provider";
import { projectsStoreOf } from "./projects-store";

interface GoneNoteProps {
  readonly files: ProjectStore;
  /** All of it stands in another project by now. */
  readonly onKept: (project: CloudProject) => void;
}

/** Says that somebody has deleted the project that is open. What people see of it is still theirs to keep. */
export function GoneNote({ files, onKept }: GoneNoteProps) {
  const t = useTranslate();
  const projects = projectsStoreOf(useWebStore());
  const { isBusy, run } = useAction();
  // A ref, so the cleanup below sees the latest value without the effect having to run again.
  const isKept = useRef(false);
  useEffect(
    () => () => {
      // Runs on unmount or when another project's files come in. Whoever leaves without keeping
      // anything changes nothing in the store.
      if (isKept.current) projects.forget(files.projectId);
    },
    [files, projects],
  );
  async function keep(): Promise<void> {
    let project: CloudProject | undefined;
    const isShown = await run(async () => (project = await projects.keepAsNew(files)), {
      done: t("webIde.createSuccess"),
      failed: (error) => t("webIde.createFailed", { error }),
    });
    // The project is set only once keepAsNew has resolved, so a failed attempt ends here and the
    // note stays for another try.
    if (!isShown || !project) return;
    // Has to come before onKept, which may unmount the note and so run the cleanup.
    isKept.current = true;
    onKept(project);
  }
  return (
    <Note
      tone="warning"
      title={t("webIde.deletedElsewhere")}
      action={
        <Button small busy={isBusy} onClick={() => void keep()}>
          {t("webIde.keepAsNew")}
        </Button>
      }
    >
      {t("webIde.stillHere")}
    </Note>
  );
}
