/*
 * Draws the bar above the canvas: where people are or else a plain title, the switch to the
 * assistant, a button to the page of all workflows and one that closes. The bar reports clicks
 * through its callbacks, apart from the button to the workflows page, which lists the project and
 * navigates by itself. It also works before a project is known, and then leaves that button out.
 */
import type { ReactNode } from "react";
import { useNavigate } from "react-router";
import type { CloudProject } from "#/pages/client/cloud-project";
import { experimentalEnabled$ } from "#/pages/client/preferences";
import { webIdeProjectPath } from "#/pages/client/routes";
import { projectsServiceOf } from "#/pages/flow/workspace/project/projects-service";
import { Button } from "#/pages/kit/button";
import { ColumnBar } from "#/pages/kit/column-bar";
import { IconButton } from "#/pages/kit/icon-button";
import { useAction } from "#/pages/kit/use-action";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { useWebStore } from "#/pages/session/web-store-provider";
import { ColumnSwitch } from "./column-switch";
import styles from "./composer-toolbar.module.css";

interface ComposerToolbarProps {
  /** Absent until it is known. */
  readonly project: CloudProject | undefined;
  readonly onShowAssistant: () => void;
  readonly onClose: () => void;
  /** Where people are in the project, once that is open. */
  readonly children?: ReactNode;
}

export function ComposerToolbar({ project, onShowAssistant, onClose, children }: ComposerToolbarProps) {
  const t = useTranslate();
  // Followed rather than read once, so that the button comes and goes with the preference while
  // the bar is open.
  const isExperimental = useValue(experimentalEnabled$);
  return (
    <ColumnBar>
      <i className="i-carbon:3d-curve-auto-colon" aria-hidden />
      {children ?? <h2 className={styles.title}>{t("webIde.title")}</h2>}
      <div className={styles.actions}>
        <ColumnSwitch icon="i-hugeicons:bubble-chat" onClick={onShowAssistant}>
          {t("flowComposerChat.title")}
        </ColumnSwitch>
        {project && isExperimental && <OpenWorkflowButton project={project} />}
        <IconButton
          label={t("flowComposerChat.backToChat")}
          icon="i-hugeicons:cancel-01"
          tooltipAlign="end"
          onClick={onClose}
        />
      </div>
    </ColumnBar>
  );
}

/** Leads to the page of all workflows, where this one shows from then on. */
function OpenWorkflowButton({ project: { id, hidden } }: { readonly project: CloudProject }) {
  // Mounted only once there is a project, so id and hidden are read without a check.
  const t = useTranslate();
  const navigate = useNavigate();
  const projects = projectsServiceOf(useWebStore());
  const { isBusy, run } = useAction();
  async function open(): Promise<void> {
    // Only a hidden project is updated: with hidden false the && ends there and no call is made.
    // Navigation waits for the answer, so that the page doesn't open before the project is listed.
    const isListed = await run(async () => hidden && projects.updateProject(id, { hidden: false }));
    if (isListed) void navigate(webIdeProjectPath(id));
  }
  return (
    <Button small icon="i-hugeicons:link-square-02" busy={isBusy} onClick={() => void open()}>
      {t("flowComposerChat.openWorkflow")}
    </Button>
  );
}
