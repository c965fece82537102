import type { Edge, Node } from "@xyflow/react";
import { derive, type Readable } from "#/base/cell";
import { sameItems } from "#/base/equality";
import { getCanvasNodeKind } from "#/pages/designer/core/canvas-ids";
import { CommentNodeStore } from "#/pages/designer/core/comments/comment-node-store";
import type { AnyNodeStore, DesignerStore } from "#/pages/designer/core/designer-store";
import { toCanvasConnection } from "#/pages/designer/core/graph/canvas-edge";
import type { EdgeStore } from "#/pages/designer/core/graph/edge-store";
import { NodeStore } from "#/pages/designer/core/graph/node-store";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { elementIdOf } from "./element-ids";

export type CanvasNode = Node<{ readonly store: AnyNodeStore }>;
export type CanvasEdge = Edge<{ readonly store: EdgeStore }>;

/** A canvas takes lists of records. Each stays the same record for as long as nothing in it changes. */
export class CanvasElements {
  readonly nodes$: Readable<CanvasNode[]>;
  readonly edges$: Readable<CanvasEdge[]>;

  readonly #designer: DesignerStore;
  readonly #nodes = new WeakMap<AnyNodeStore, Readable<CanvasNode>>();
  readonly #edges = new WeakMap<EdgeStore, Readable<CanvasEdge>>();

  /** Comments lie below what they speak of. */
  constructor(designer: DesignerStore) {
    const { comments, edges, ends, nodes, self, view } = designer;
    this.#designer = designer;
    const showsBlock = () => self !== undefined && view.viewMode$.value === "block";
    this.nodes$ = derive(() => {
      const stores = showsBlock() ? [self!] : [...comments.values(), ...nodes.values(), ...ends.values()];
      return stores.map((store) => this.#nodeOf(store).value);
    }, sameItems);
    this.edges$ = derive(
      () => (showsBlock() ? [] : Array.from(edges.values(), (edge) => this.#edgeOf(edge).value)),
      sameItems,
    );
  }

  #nodeOf(store: AnyNodeStore): Readable<CanvasNode> {
    let node$ = this.#nodes.get(store);
    if (node$) return node$;
    const type = getCanvasNodeKind(store.canvasId);
    const common = {
      id: store.elementId,
      type,
      // The canvas would take away the links of an end that stays.
      deletable: type !== "input_node" && type !== "output_node",
      dragHandle: `.${designerClasses.nodeDragHandle}`,
      data: { store },
    };
    const title$ =
      store instanceof NodeStore ? store.meta.$.title : store instanceof CommentNodeStore && store.$.title;
    node$ = derive(() => ({
      ...common,
      ...(title$ && { ariaLabel: title$.value || store.nodeId }),
      position: store.ui.position$.value ?? { x: 0, y: 0 },
      measured: store.measured$.value,
      selected: store.selected$.value,
    }));
    this.#nodes.set(store, node$);
    return node$;
  }

  #edgeOf(store: EdgeStore): Readable<CanvasEdge> {
    let edge$ = this.#edges.get(store);
    if (edge$) return edge$;
    const { source: output, target: input } = store.connection;
    const outputName = "node_id" in output ? output.output_handle : output.input_handle;
    const { source, target, ...handles } = toCanvasConnection(store.connection);
    const common = {
      id: store.edgeId,
      data: { store },
      ...handles,
      ariaLabel: `${outputName} → ${input.handle}`,
    };
    edge$ = derive(() => ({
      ...common,
      source: elementIdOf(this.#designer, source),
      target: elementIdOf(this.#designer, target),
      selected: store.selected$.value,
      zIndex: store.$.bothNodesSelected.value ? 1 : 0,
    }));
    this.#edges.set(store, edge$);
    return edge$;
  }
}
