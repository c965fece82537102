import { Button } from "#/pages/kit/button";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import type { OpenIde } from "../web-ide/open-ide";
import { workflowOf } from "./assistant-work";

/** Leads to the workflow that the assistant works on, unless that shows or is where people have come from. */
export function WorkflowButton({ open: { ide, project } }: { readonly open: OpenIde }) {
  const t = useTranslate();
  const path = useValue(ide.focusedResource$);
  const former = useValue(ide.former$);
  const workflow = workflowOf(project)?.manifestPath;
  const isNear = workflow === path || (workflow === former && path !== undefined);
  if (workflow === undefined || isNear) return null;
  return (
    <Button small onClick={() => void ide.openResource(workflow)}>
      {t("flowComposerChat.viewWorkflow")}
    </Button>
  );
}
