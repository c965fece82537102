/*
 * Follows one link of a flow: the kinds at its ends, whether it is constant or muted, whether its
 * nodes are selected, and what is wrong with it. All of `$` is derived from the flow and the node
 * map, so it changes with them and nobody has to update an edge. The fault takes two steps:
 * `checkEdge` settles what it can at once, and what is left goes to `compareSchemas`, whose answer
 * comes later.
 */
import { cell, derive, observe, type Readable } from "#/base/cell";
import { equalData } from "#/base/equality";
import { type Disposable, DisposableBag } from "#/base/lifetime";
import type { ReadableMap } from "#/base/reactive-map";
import { LatestAnswer } from "#/pages/flow/handles/latest-answer";
import type { FlowLike } from "#/pages/flow/model/package/shared-block";
import type { EdgeKind } from "../edge-kind";
import { type Connection, connectionToEdgeId } from "./connection";
import { edgeKindOfEnd, sourceEnd, targetEnd } from "./edge-end";
import { checkEdge, type EdgeFault, type SchemaComparison } from "./edge-fault";
import { isMutedEdge, takesConstant } from "./muted-edge";
import type { NodeStore } from "./node-store";

export interface EdgeSurroundings {
  readonly flow: FlowLike;
  readonly nodes: ReadableMap<string, NodeStore>;
  /** Answers what is wrong, or nothing. */
  readonly compareSchemas: (comparison: SchemaComparison) => Promise<EdgeFault | undefined>;
}

/** One link as people see it. */
export class EdgeStore implements Disposable {
  readonly edgeId: string;
  readonly connection: Connection;
  readonly selected$ = cell(false);
  readonly $: {
    readonly sourceKind: Readable<EdgeKind>;
    readonly targetKind: Readable<EdgeKind>;
    /** It brings a constant rather than a result. */
    readonly isConstant: Readable<boolean>;
    /** Another link counts in its place, or its source is skipped. */
    readonly isMuted: Readable<boolean>;
    /** One of the nodes at its ends is selected. */
    readonly nodeSelected: Readable<boolean>;
    readonly bothNodesSelected: Readable<boolean>;
  };

  readonly #surroundings: EdgeSurroundings;
  readonly #bag = new DisposableBag();
  /**
   * Unset until `fault$` is first read, then kept, so that later readers share one check.
   */
  #fault$: Readable<EdgeFault | undefined> | undefined;

  constructor(connection: Connection, surroundings: EdgeSurroundings) {
    const { flow, nodes } = surroundings;
    const { source, target } = connection;
    this.connection = connection;
    this.edgeId = connectionToEdgeId(connection);
    this.#surroundings = surroundings;
    // An end at the flow itself has no node id and never counts as selected. Such a link can be
    // `nodeSelected`, but not `bothNodesSelected`.
    const endIds = ["node_id" in source ? source.node_id : undefined, target.nodeId];
    const isSelected = (id: string | undefined) =>
      id !== undefined && nodes.get(id)?.selected$.value === true;
    this.$ = {
      sourceKind: derive(() => edgeKindOfEnd(sourceEnd(flow, source))),
      targetKind: derive(() => edgeKindOfEnd(targetEnd(flow, target))),
      isConstant: derive(() => takesConstant(flow, source)),
      isMuted: derive(() => isMutedEdge(flow, connection)),
      nodeSelected: derive(() => endIds.some(isSelected)),
      bothNodesSelected: derive(() => endIds.every(isSelected)),
    };
  }

  /** Checked from when somebody first looks. */
  get fault$(): Readable<EdgeFault | undefined> {
    return (this.#fault$ ??= this.#followFault());
  }

  dispose(): void {
    // Holds something only once `fault$` has been read.
    this.#bag.dispose();
  }

  #followFault(): Readable<EdgeFault | undefined> {
    const { flow } = this.#surroundings;
    const { source, target } = this.connection;
    // `checkEdge` builds a new object for each comparison. Comparing by content keeps an equal one
    // from being asked again.
    const checked$ = derive(() => checkEdge(sourceEnd(flow, source), targetEnd(flow, target)), equalData);
    const answers = this.#bag.add(
      new LatestAnswer(async (comparison: SchemaComparison) => ({
        fault: await this.#surroundings.compareSchemas(comparison),
      })),
    );
    // Only an object still needs its schemas compared. For a settled fault, such as
    // "edgeError.diffKind", or for nothing, `undefined` is passed on.
    this.#bag.add(
      observe(checked$, (checked) => answers.ask(typeof checked === "object" ? checked : undefined)),
    );
    return derive(() => {
      const checked = checked$.value;
      // Until an answer is there this gives `undefined`, just as for a link that fits.
      return typeof checked === "object" ? answers.answer$.value?.fault : checked;
    });
  }
}
