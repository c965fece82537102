import { createTurns } from "#/base/in-turn";
import { tryParseJson } from "#/base/json";
import { type Dispose, DisposableBag } from "#/base/lifetime";
import { fieldsOf } from "#/base/read-fields";
import { workspacePath } from "#/pages/client/workspace-paths";
import { isInOrder } from "#/pages/designer/core/edits/relayout";
import { layoutPathOf } from "#/pages/flow/model/identifiers";
import type { SubflowBlockMeta } from "#/pages/flow/model/package/subflow-block-meta";
import type { JoinedFiles } from "#/pages/flow/workspace/project/join/join-files";
import type { OpenProject } from "#/pages/flow/workspace/project/open-project";
import { listedBlocks } from "../web-ide/blocks/listed-blocks";
import { lastBlockOf } from "../web-ide/last-block";
import type { OpenIde } from "../web-ide/open-ide";

type ShownWork = Pick<OpenIde, "project" | "ide" | "designers">;

/** Where the assistant writes the workflow of a conversation. */
export const flowPath = workspacePath("subflows/from-chat/subflow.zv.yaml");

export const hasWorkflow = ({ files }: OpenProject): boolean => files.exists(flowPath);

/** The assistant's workflow or, as long as there is none, the subflow that people have left open. */
export function workflowOf(project: OpenProject): SubflowBlockMeta | undefined {
  const { subflowBlocks } = project.workspace.packageMeta;
  const known = subflowBlocks.getByPath(flowPath) ?? subflowBlocks.getByPath(lastBlockOf(project) ?? "");
  return known ?? listedBlocks(project)[0];
}

/** Shows the workflow of a conversation, and puts in order what the assistant writes there. */
export function showAssistantWork({ project, ide, designers }: ShownWork): Dispose {
  const { files, workspace } = project;
  const { subflowBlocks } = workspace.packageMeta;
  const layoutPath = layoutPathOf(flowPath);
  const bag = new DisposableBag();
  const inTurn = createTurns();

  async function show(): Promise<void> {
    await subflowBlocks.refresh(flowPath);
    const flow = workflowOf(project);
    if (!flow || bag.disposed) return;
    if (files.read(layoutPathOf(flow.manifestPath)) === undefined)
      designers.open(flow).awaitsOrder$.set(true);
    ide.show(flow.manifestPath);
  }

  function takeOver({ files: joined }: JoinedFiles): void {
    if (joined.get(flowPath) === files.read(flowPath)) return;
    const designer = designers.flows.peek(flowPath);
    if (!designer) return void inTurn(show);
    // Whoever arranges the workflow by hand keeps it so, and so does who has placed a step in another window.
    if (!isInOrder(designer)) return;
    const placed = fieldsOf(fieldsOf(tryParseJson(joined.get(layoutPath) ?? "")).nodes);
    const known = new Set([...designer.nodes.$.peek().keys(), ...Object.keys(placed)]);
    void inTurn(async () => {
      await subflowBlocks.refresh(flowPath);
      const hasNew = [...designer.nodes.$.peek().keys()].some((id) => !known.has(id));
      if (hasNew) designer.awaitsOrder$.set(true);
    });
  }

  bag.add(project.project.onJoined(takeOver));
  void inTurn(show);
  return () => bag.dispose();
}
