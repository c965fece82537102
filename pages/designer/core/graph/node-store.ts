import { derive, type Readable } from "#/base/cell";
import { parseBlockResourceName } from "#/pages/flow/model/identifiers";
import type { BlockMeta, NodeMeta } from "#/pages/flow/model/package/node-meta";
import type { ConnectorStore } from "#/pages/flow/workspace/connector-store";
import { connectionsOf } from "../block-connections";
import type { NodeUIData } from "../layout/node-ui-data";
import { NodeRun } from "../run/node-run";
import type { FlowRunStatus } from "../run/run-status";
import { CanvasNodeStore, type SectionSet } from "./canvas-node-store";

/** Why a node has no sections: its block may still come. */
export type NodeProblem = "installing" | "missing";

interface NodeStoreOptions {
  readonly meta: NodeMeta;
  readonly data: NodeUIData | undefined;
  readonly elementId: string;
  /** How the node has fared so far, where it was known already. */
  readonly run: NodeRun | undefined;
  readonly flowStatus$: Readable<FlowRunStatus>;
  /** The names of packages that are on their way. */
  readonly fetchingPackages$: Readable<readonly string[]>;
  readonly connectors: Pick<ConnectorStore, "getConnection$">;
  readonly makeSections: (node: NodeStore, block: BlockMeta) => SectionSet;
}

/** A node of the flow that is open. Its sections follow its block, which may come later and change; all else stays. */
export class NodeStore extends CanvasNodeStore {
  readonly meta: NodeMeta;
  readonly run: NodeRun;
  readonly problem$: Readable<NodeProblem | undefined>;

  constructor(options: NodeStoreOptions) {
    const { meta, elementId, data, flowStatus$, fetchingPackages$, connectors, makeSections } = options;
    const makeSections$ = derive(() => {
      const block = meta.$.blockMeta.value;
      return block && ((node: NodeStore) => makeSections(node, block));
    });
    const lacksConnection$ = derive(() =>
      connectionsOf(meta.$.blockMeta.value, connectors).some(([, isConnected]) => !isConnected),
    );
    super({
      id: meta.nodeId,
      kind: "manifest_node",
      elementId,
      data,
      makeSections$,
      hasOwnError$: lacksConnection$,
    });
    this.meta = meta;
    this.run = options.run ?? new NodeRun(flowStatus$);
    this.problem$ = derive(() => {
      if (meta.$.blockMeta.value) return undefined;
      const { manifest } = meta;
      const reference = manifest.nodeType === "subflow" ? manifest.$.subflow : undefined;
      const name = manifest.nodeType === "task" ? manifest.$.task.value : reference?.value;
      const { packageName } = parseBlockResourceName(name ?? "");
      return fetchingPackages$.value.includes(packageName) ? "installing" : "missing";
    });
  }
}
