import { createTurns } from "#/base/in-turn";
import { type Dispose, DisposableBag } from "#/base/lifetime";
import type { chatStoreOf } from "#/pages/chat/data/chat-store-of";
import { workspacePath } from "#/pages/client/workspace-paths";
import { isInOrder } from "#/pages/designer/core/edits/relayout";
import type { SubflowBlockMeta } from "#/pages/flow/model/package/subflow-block-meta";
import type { OpenProject } from "#/pages/flow/workspace/project/open-project";
import { layoutPathOf } from "#/pages/flow/workspace/services/designer-service";
import { listedBlocks } from "../web-ide/blocks/listed-blocks";
import { lastBlockOf } from "../web-ide/last-block";
import type { OpenIde } from "../web-ide/open-ide";

type ChatBackend = ReturnType<typeof chatStoreOf>["chatContainerStore"]["backend"];

interface FollowOptions {
  readonly open: Pick<OpenIde, "project" | "ide" | "designers">;
  readonly backend: Pick<ChatBackend, "onProjectFilesUpdated" | "onConnected">;
}

/** Where the assistant writes the workflow of a conversation. */
const flowPath = workspacePath("subflows/from-chat/subflow.zv.yaml");

export const hasWorkflow = ({ files }: OpenProject): boolean => files.exists(flowPath);

/** The assistant's workflow or, as long as there is none, the subflow that people have left open. */
export function workflowOf(project: OpenProject): SubflowBlockMeta | undefined {
  const { subflowBlocks } = project.workspace.packageMeta;
  const known = subflowBlocks.getByPath(flowPath) ?? subflowBlocks.getByPath(lastBlockOf(project) ?? "");
  return known ?? listedBlocks(project)[0];
}

/** Keeps an open project in step with the assistant, who changes it in the cloud, and shows what has been written there. */
export function followAssistant({ open, backend }: FollowOptions): Dispose {
  const { project, ide, designers } = open;
  const { files, workspace } = project;
  const { subflowBlocks } = workspace.packageMeta;
  const bag = new DisposableBag();
  const inTurn = createTurns();

  async function show(wasInOrder = false): Promise<void> {
    await subflowBlocks.refresh(flowPath);
    const flow = workflowOf(project);
    if (!flow || bag.disposed) return;
    // Whoever arranges the workflow by hand keeps it so.
    const awaitsOrder = wasInOrder || !files.exists(layoutPathOf(flow.manifestPath));
    if (awaitsOrder) designers.open(flow).awaitsOrder$.set(true);
    await ide.openResource(flow.manifestPath);
  }

  async function takeOver(): Promise<void> {
    if (bag.disposed) return;
    const former = files.read(flowPath);
    const designer = designers.flows.peek(flowPath);
    const wasInOrder = designer !== undefined && isInOrder(designer);
    await project.project.refresh();
    if (files.read(flowPath) !== former) await show(wasInOrder);
  }

  const follow = () => {
    inTurn(takeOver).catch((error: unknown) => {
      console.warn("[composer] the assistant's changes were not taken over", error);
    });
  };
  bag.add(
    backend.onProjectFilesUpdated(({ projectId }) => projectId === project.project.projectId && follow()),
  );
  // Nobody repeats what was told while there was no connection.
  bag.add(backend.onConnected(follow));
  void inTurn(() => show());
  return () => bag.dispose();
}
