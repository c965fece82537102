/*
 * Shows a block either as a form to fill in or, given a task id, as the task that runs it. The
 * entries live in a cell of the try store, found by the block's resource name, and not in this
 * component. A run turns them into inputs that the task can read, creates the task and hands its
 * id to the parent; the view changes only when that id comes back as `taskId`.
 */
import { createCloudTask } from "#/pages/client/cloud-tasks";
import type { BlockInfo } from "#/pages/flow/model/package/shared-block";
import { Badge } from "#/pages/kit/badge";
import { useIsShown } from "#/pages/kit/use-is-shown";
import { useTranslate } from "#/pages/kit/use-translate";
import { AuthorMarkdown } from "#/pages/preview/markdown/author-markdown";
import { useWebStore } from "#/pages/session/web-store-provider";
import { BlockRunForm } from "../run-form/block-run-form";
import type { InputValues } from "../run-form/input-values";
import { readableInputs } from "../run-form/readable-inputs";
import { CloudTaskView } from "../task-result/cloud-task-view";
import { tryStoreOf } from "./try-store";
import styles from "./try-page.module.css";

interface BlockRunPanelProps {
  readonly block: BlockInfo;
  readonly taskId: string;
  /** Without an id the form shows again. */
  readonly onShowTask: (taskId?: string) => void;
}

/** What a block does and needs; then the task that runs it. */
export function BlockRunPanel({ block, taskId, onShowTask }: BlockRunPanelProps) {
  const t = useTranslate();
  const webStore = useWebStore();
  const isShown = useIsShown();
  // The hooks stand above this return because React needs them in the same order on each render.
  // The key mounts a new view for another task, so no state of the former one stays.
  if (taskId) return <CloudTaskView key={taskId} taskId={taskId} onBack={() => onShowTask()} />;

  async function run(entered: InputValues): Promise<void> {
    const { packageName, packageVersion, blockName } = block;
    // This has to come before the task is created, which is sent with the values as they are then.
    // If either step fails, the form's `run` is rejected and no task is shown.
    const inputValues = await readableInputs(webStore, block, entered);
    const task = { type: "serverless", packageName, packageVersion, blockName, inputValues } as const;
    const begunId = await createCloudTask(task);
    // Whoever looks at something else by now finds the run among their tasks.
    if (isShown()) onShowTask(begunId);
  }

  return (
    <>
      {block.description && <AuthorMarkdown content={block.description} />}
      <h3 className={styles.inputs}>
        {t("try.inputs")} <Badge variant="secondary">{t("try.file-type-as-url-hint")}</Badge>
      </h3>
      <BlockRunForm
        blockInfo={block}
        entered$={tryStoreOf(webStore).enteredFor(block.blockResourceName)}
        run={run}
      />
    </>
  );
}
