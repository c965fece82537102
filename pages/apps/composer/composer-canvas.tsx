import type { ComponentProps } from "react";
import { Button } from "#/pages/kit/button";
import { EmptyState } from "#/pages/kit/empty-state";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { CodeDialog } from "../web-ide/code-dialog";
import { EditorPane } from "../web-ide/editor-pane";
import { workflowOf } from "./assistant-work";
import styles from "./composer-canvas.module.css";

/** Shows the workflow as soon as there is one: nobody has to choose it. A button leads back to it from blocks. */
export function ComposerCanvas({ open, onKept }: ComponentProps<typeof EditorPane>) {
  const t = useTranslate();
  const path = useValue(open.ide.focusedResource$);
  const edited = useValue(open.ide.editingFile$);
  const workflow = workflowOf(open.project)?.manifestPath;
  const back = workflow !== undefined && workflow !== path && (
    <Button
      variant="quiet"
      icon="i-hugeicons:arrow-left-01"
      className={styles.back}
      onClick={() => void open.ide.openResource(workflow)}
    >
      {t("flowComposerChat.viewWorkflow")}
    </Button>
  );
  if (path === undefined) {
    return (
      <EmptyState
        icon="i-carbon:3d-curve-auto-colon"
        title={t("flowComposerChat.noWorkflow")}
        action={back} // people may have closed a block that is gone
      />
    );
  }
  return (
    <div className={styles.shown}>
      {back}
      <EditorPane open={open} onKept={onKept} />
      {edited !== undefined && <CodeDialog open={open} path={edited} />}
    </div>
  );
}
