import type { HandleGroup, InputHandleDef, OutputHandleDef } from "../model/handle-definition";
import { isHandleGroup } from "../model/handle-definition";
import { numberedTitle } from "../model/node-ids";
import type { BlockInfo, FlowLike, SharedBlockMeta } from "../model/package/shared-block";

/** What a new node takes over from the block that it runs. */
interface NodeBlock extends Pick<BlockInfo, "type" | "blockName" | "blockResourceName" | "title"> {
  readonly inputHandleDefs?: readonly (InputHandleDef | HandleGroup)[];
  /** Inputs and outputs that the node begins with and may change. */
  readonly additionalInputDefs?: readonly InputHandleDef[];
  readonly additionalOutputDefs?: readonly OutputHandleDef[];
}

/** Adds a node that runs a shared block, and answers its id. */
export function addBlockNode(flow: FlowLike, block: NodeBlock): string {
  if (!flow.manifest.writable) throw new Error(`Flow is not writable: ${flow.manifestPath}`);
  const { id, number } = flow.nodeIds.next(block.blockName);
  const inputs = [...(block.inputHandleDefs ?? []), ...(block.additionalInputDefs ?? [])];
  flow.upsertNodes([
    {
      node_id: id,
      title: numberedTitle(block.title, number),
      [block.type]: block.blockResourceName,
      inputs_from: inputs.flatMap((def) => {
        if (isHandleGroup(def)) return [];
        // What the author has chosen for the default goes along: it may be of the second of several types.
        const { handle, value, schema_overrides } = def as InputHandleDef;
        return { handle, value, schema_overrides };
      }),
      inputs_def: block.additionalInputDefs,
      outputs_def: block.additionalOutputDefs,
    },
  ]);
  return id;
}

export function nodeBlockOf(block: SharedBlockMeta): NodeBlock {
  const { inputs_def, additional_inputs_def, additional_outputs_def } = block.manifest.$;
  const isTask = block.blockType === "task";
  return {
    type: block.blockType,
    blockName: block.manifestName,
    blockResourceName: block.blockResourceName,
    title: block.$.title.peek(),
    inputHandleDefs: inputs_def.peek(),
    additionalInputDefs: isTask ? additional_inputs_def.peek() : undefined,
    additionalOutputDefs: isTask ? additional_outputs_def.peek() : undefined,
  };
}
