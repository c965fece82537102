/*
 * Shows the input values of a task as indented JSON in a dialog, which stays until the parent
 * reacts to `onClose`.
 */
import { useMemo } from "react";
import { indentedJson } from "#/base/json";
import type { CloudTaskRecord } from "#/pages/client/cloud-tasks";
import { Button } from "#/pages/kit/button";
import { Dialog } from "#/pages/kit/dialog";
import { useTranslate } from "#/pages/kit/use-translate";
import { CodeBlock } from "#/pages/preview/code/code-block";

interface TaskInputsProps {
  readonly task: CloudTaskRecord;
  readonly onClose: () => void;
}

/** What a task was started with. */
export function TaskInputs({ task, onClose }: TaskInputsProps) {
  const t = useTranslate();
  // A task without inputs shows as `{}`. The text is made again only for another task object, not
  // at each render of the panel behind.
  const code = useMemo(() => indentedJson(task.schedulerPayload.inputValues ?? {}), [task]);
  return (
    <Dialog
      title={t("try.task-inputs")}
      width={700}
      onClose={onClose}
      actions={<Button onClick={onClose}>{t("close")}</Button>}
    >
      <CodeBlock code={code} language="json" />
    </Dialog>
  );
}
