import type { ComponentProps } from "react";
import { EmptyState } from "#/pages/kit/empty-state";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { CodeDialog } from "../web-ide/code-dialog";
import { EditorPane } from "../web-ide/editor-pane";
import { WorkflowButton } from "./workflow-button";

/** Shows the workflow as soon as there is one: nobody has to choose it. */
export function ComposerCanvas({ open, onKept }: ComponentProps<typeof EditorPane>) {
  const t = useTranslate();
  const path = useValue(open.ide.focusedResource$);
  const edited = useValue(open.ide.editingFile$);
  if (path === undefined) {
    return (
      <EmptyState
        icon="i-carbon:3d-curve-auto-colon"
        title={t("flowComposerChat.noWorkflow")}
        action={<WorkflowButton open={open} />} // people may have closed a block that is gone
      />
    );
  }
  return (
    <>
      <EditorPane open={open} onKept={onKept} />
      {edited !== undefined && <CodeDialog open={open} path={edited} />}
    </>
  );
}
