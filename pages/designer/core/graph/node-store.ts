import { derive, type Readable } from "#/base/cell";
import type { BlockMeta, NodeMeta } from "#/pages/flow/model/package/node-meta";
import type { NodeUIData } from "../layout/node-ui-data";
import type { FlowRunStatus } from "../run/run-status";
import { CanvasNodeStore, type CardSet } from "./canvas-node-store";
import { NodeRun } from "../run/node-run";

interface NodeStoreOptions {
  readonly meta: NodeMeta;
  readonly data: NodeUIData | undefined;
  readonly flowStatus$: Readable<FlowRunStatus>;
  readonly makeCards: (node: NodeStore, block: BlockMeta) => CardSet;
}

/** A node of the flow that is open. Its cards follow its block, which may come later and change; all else stays. */
export class NodeStore extends CanvasNodeStore {
  readonly meta: NodeMeta;
  readonly run: NodeRun;

  constructor({ meta, data, flowStatus$, makeCards }: NodeStoreOptions) {
    const makeCards$ = derive(() => {
      const block = meta.$.blockMeta.value;
      return block && ((node: NodeStore) => makeCards(node, block));
    });
    super({ id: meta.nodeId, kind: "manifest_node", data, makeCards$ });
    this.meta = meta;
    this.run = new NodeRun(flowStatus$);
  }
}
