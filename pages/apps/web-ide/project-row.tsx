/*
 * Shows one project in the list, with a menu to rename or delete it. A click on the row hands the
 * project to onOpen, while the menu works through the projects store: renaming by way of
 * ProjectNameDialog, deleting after a confirmation. Messages about success and failure come from
 * useAction.
 */
import { useState } from "react";
import { shownLine } from "#/base/foreign-text/shown-line";
import type { CloudProject } from "#/pages/client/cloud-project";
import { confirmAction } from "#/pages/kit/confirmation";
import { IconButton } from "#/pages/kit/icon-button";
import { ListRow } from "#/pages/kit/list-row";
import { Menu, MenuContent, MenuItem, MenuTrigger } from "#/pages/kit/menu";
import { useAction } from "#/pages/kit/use-action";
import { useTranslate } from "#/pages/kit/use-translate";
import { useWebStore } from "#/pages/session/web-store-provider";
import { ProjectNameDialog } from "./project-name-dialog";
import { projectsStoreOf } from "./projects-store";

interface ProjectRowProps {
  readonly project: CloudProject;
  /**
   * Marks the row only. A click on the current project still calls onOpen.
   */
  readonly current: boolean;
  readonly onOpen: (project: CloudProject) => void;
}

export function ProjectRow({ project, current, onOpen }: ProjectRowProps) {
  const t = useTranslate();
  const store = projectsStoreOf(useWebStore());
  const { run } = useAction();
  // The dialog is mounted only while this is true, so each opening starts from the project's
  // present name and not from a text given up earlier.
  const [isNaming, setIsNaming] = useState(false);
  // The row shows the name through shownLine, but the dialog gets it unchanged, so that people
  // edit what is really stored.
  const { id, name } = project;

  // Nothing is deleted before the user confirms. The work runs inside the confirmation's callback,
  // and a failure leaves the project where it is, to be tried again.
  function remove(): void {
    const title = t("webIde.deleteConfirm", { name });
    const question = { title, object: name, action: t("webIde.delete"), danger: true };
    // No text for failure is given here, unlike for renaming, so what people read then is up to
    // useAction.
    void confirmAction(question, () => run(() => store.remove(id), { done: t("webIde.deleteSuccess") }));
  }

  return (
    <>
      <ListRow
        icon="i-carbon:3d-curve-auto-colon"
        current={current}
        title={shownLine(name)}
        onClick={() => onOpen(project)}
        actions={
          <Menu>
            <MenuTrigger
              render={<IconButton icon="i-hugeicons:more-horizontal" label={t("webIde.details")} />}
            />
            <MenuContent align="end">
              <MenuItem onClick={() => setIsNaming(true)}>
                <i className="i-hugeicons:edit-02" aria-hidden />
                {t("webIde.rename")}
              </MenuItem>
              <MenuItem danger onClick={remove}>
                <i className="i-hugeicons:delete-02" aria-hidden />
                {t("webIde.delete")}
              </MenuItem>
            </MenuContent>
          </Menu>
        }
      >
        {shownLine(name)}
      </ListRow>
      {isNaming && (
        <ProjectNameDialog
          title={t("webIde.rename")}
          action={t("webIde.rename")}
          done={t("webIde.renameSuccess")}
          failed="webIde.renameFailed"
          name={name}
          onSubmit={(written) => store.update(id, { name: written })}
          onClose={() => setIsNaming(false)}
        />
      )}
    </>
  );
}
