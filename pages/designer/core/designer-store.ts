import type { CallableEvent } from "#/base/callable-event";
import { batch, cell, derive, type Readable, type Writable } from "#/base/cell";
import { equalData, sameItems } from "#/base/equality";
import { type Disposable, DisposableBag } from "#/base/lifetime";
import { type ReadableMap, ReactiveMap } from "#/base/reactive-map";
import { layoutPathOf } from "#/pages/flow/model/identifiers";
import type { FlowLike } from "#/pages/flow/model/package/shared-block";
import type { CommentNodeStore } from "./comments/comment-node-store";
import { showComments } from "./comments/comment-nodes";
import { type SectionMaker, type DesignerServices, type FlowEnd, flowEnds } from "./designer-services";
import { bindDesignerView, type DesignerViewCells } from "./designer-view";
import { CanvasNodeStore } from "./graph/canvas-node-store";
import type { EdgeStore } from "./graph/edge-store";
import { followEdges } from "./graph/follow-edges";
import { FollowedNodes, type NodeBeginning } from "./graph/followed-nodes";
import { NodeStore } from "./graph/node-store";
import { DesignerUIStore } from "./layout/designer-ui-store";
import { placesOfEnds, rowsOf } from "./layout/place-nodes";
import type { FlowRunStatus } from "./run/run-status";
import type { ShowSettings } from "./sections/section-store";

/** What stands on the canvas, of whichever kind. */
export type AnyNodeStore = CanvasNodeStore | CommentNodeStore;

/** All that stands on the canvas of a designer at one time. */
export interface DesignerLook {
  readonly flow: FlowLike;
  readonly nodes: ReadonlyMap<string, NodeStore>;
  readonly ends: ReadonlyMap<FlowEnd, CanvasNodeStore>;
  readonly comments: ReadonlyMap<string, CommentNodeStore>;
}

/** One open flow, subflow or slotflow. What its manifest says counts: nodes and edges follow it. */
export class DesignerStore implements Disposable {
  readonly flow: FlowLike;
  readonly services: DesignerServices;
  /** False for a flow of an installed package, which can only be looked at. */
  readonly editable: boolean;
  readonly nodes: ReadableMap<string, NodeStore>;
  /** Empty for a flow, which neither takes nor gives anything. */
  readonly ends: ReadonlyMap<FlowEnd, CanvasNodeStore>;
  /** A subflow as the block that others see. */
  readonly self: CanvasNodeStore | undefined;
  readonly comments = new ReactiveMap<string, CommentNodeStore>();
  readonly edges: ReadableMap<string, EdgeStore>;
  readonly layout: DesignerUIStore;
  readonly view: DesignerViewCells;
  readonly runStatus$: Writable<FlowRunStatus> = cell("idle");
  /** Somebody has written the flow without drawing it. Its canvas puts it in order once the nodes have their sizes. */
  readonly awaitsOrder$: Writable<boolean> = cell(false);
  /** What people go on with. The canvas gives it the keyboard as soon as it shows there, and forgets it. */
  readonly atHand$: Writable<AnyNodeStore | undefined> = cell(undefined);
  /** A node in which people may be at work stands this much lower from now on. */
  readonly onMadeRoom: CallableEvent<number>;
  /** What is selected, but for the ends: those can't be copied or deleted. */
  readonly selected$: Readable<readonly (NodeStore | CommentNodeStore)[]>;

  readonly #nodes: FollowedNodes;
  readonly #edges = new ReactiveMap<string, EdgeStore>([], { onRemoved: (edge) => edge.dispose() });
  readonly #sections: SectionMaker;
  /** Its ends and the block itself show the same handles. */
  readonly #showSettings$: Writable<ShowSettings | undefined> = cell(undefined, equalData);
  readonly #bag = new DisposableBag();

  /** One that comes in the place of another, whose flow got a new name, goes on as people have left that. */
  constructor(flow: FlowLike, services: DesignerServices, former?: DesignerLook) {
    const { files, project, storage } = services.project;
    this.flow = flow;
    this.services = services;
    this.editable = flow.packageMeta.writable;
    this.edges = this.#edges;
    this.view = bindDesignerView(storage, flow.manifestType, flow.wsId);
    this.layout = new DesignerUIStore({
      manifestPath: flow.manifestPath,
      files,
      saves: this.editable ? project.saves : undefined,
      canSave: () => !flow.manifest.error$.peek(),
    });
    this.selected$ = derive(
      () => [...this.nodes.values(), ...this.comments.values()].filter(({ selected$ }) => selected$.value),
      sameItems,
    );

    this.#sections = services.createSections(this);
    this.#nodes = this.#bag.add(
      new FollowedNodes({
        metas: flow.nodes,
        layout: this.layout,
        create: (beginning) => this.#createNode(beginning),
        former: former?.nodes,
      }),
    );
    this.nodes = this.#nodes.stores;
    this.onMadeRoom = this.#nodes.onMadeRoom;
    this.self = flow.manifestType === "subflow" ? this.#createSelf() : undefined;
    this.ends = new Map(flow.manifestType === "flow" ? [] : this.#createEnds());
    showComments(this, this.layout.idsOf("commentNodes"));
    const ends = new ReactiveMap([...this.ends].map(([end, node]) => [end, node] as const));
    for (const item of [this.#edges, ...this.ends.values(), ...(this.self ? [this.self] : [])])
      this.#bag.add(item);
    this.#bag.add(
      followEdges({ flow, nodes: this.nodes, compareSchemas: services.compareSchemas }, this.#edges),
    );
    this.#bag.add(
      project.onJoined(({ renamed }) => {
        const own = renamed.filter(({ manifestPath }) => manifestPath === flow.manifestPath);
        for (const { from, to } of own) this.expectRename(from, to);
      }),
    );
    const layoutText$ = derive(() => project.files.get(layoutPathOf(flow.manifestPath)) ?? "");
    this.#bag.add(
      layoutText$.subscribe((text) => this.layout.takeOver(text, (ids) => showComments(this, ids))),
    );
    for (const [end, node] of this.ends) if (former?.ends.has(end)) node.replace(former.ends.get(end)!);
    for (const [id, comment] of this.comments) {
      const own = former?.comments.get(id);
      if (own) comment.replace(own);
    }
    // The last to begin is the first to end: nothing that goes with the designer is saved as gone.
    this.layout.follow("nodes", this.nodes);
    this.layout.follow("pseudoNodes", ends);
    this.layout.follow("commentNodes", this.comments);
    this.#bag.add(this.layout);
  }

  get look(): DesignerLook {
    const { flow, nodes, ends, comments } = this;
    return { flow, nodes: nodes.$.peek(), ends, comments: comments.$.peek() };
  }

  /** Selects these alone, or beside those that are. */
  select(nodes: readonly AnyNodeStore[], options: { readonly keepOthers?: boolean } = {}): void {
    batch(() => {
      if (!options.keepOthers) this.clearSelection();
      for (const { selected$ } of nodes) selected$.set(true);
    });
  }

  /** Selects what people have just made or looked for, so that the next key is for it. */
  goOnWith(nodes: readonly AnyNodeStore[], options?: { readonly keepOthers?: boolean }): void {
    this.select(nodes, options);
    if (nodes[0]) this.atHand$.set(nodes[0]);
  }

  clearSelection(): void {
    batch(() => {
      for (const items of [this.nodes, this.ends, this.comments, this.edges]) {
        for (const { selected$ } of items.values()) selected$.set(false);
      }
    });
  }

  /** A node is about to have another id, under which it goes on as it was. */
  expectRename(id: string, newId: string): void {
    this.#nodes.expectRename(id, newId);
  }

  closeSettings(): void {
    for (const { showSettings$ } of this.nodes.values()) showSettings$.set(undefined);
  }

  dispose(): void {
    this.#bag.dispose();
  }

  #createNode(beginning: NodeBeginning): NodeStore {
    const { connectors, fetchingPackages$ } = this.services.project;
    return new NodeStore({
      ...beginning,
      flowStatus$: this.runStatus$,
      fetchingPackages$,
      connectors,
      makeSections: (node, block) => this.#sections.ofNode(node, block),
    });
  }

  #createSelf(): CanvasNodeStore {
    this.#showSettings$.set({ scope: "node" });
    return new CanvasNodeStore({
      id: this.flow.manifestName,
      kind: "manifest_node",
      data: undefined,
      makeSections$: cell((own: CanvasNodeStore) => this.#sections.ofSelf(own)),
      showSettings$: this.#showSettings$,
    });
  }

  #createEnds(): readonly (readonly [FlowEnd, CanvasNodeStore])[] {
    const nodes = [...this.nodes.$.peek().values()].flatMap(({ ui }) => ui.position$.peek() ?? []);
    const stored = flowEnds.map((end) => this.layout.dataOf("pseudoNodes", end));
    const places = placesOfEnds(
      nodes,
      stored.map((data) => data?.rfNode?.position),
      this.flow.manifestType === "subflow" ? rowsOf(this.flow.manifest.$.inputs_def.peek()) : 0,
    );
    return flowEnds.map((end, index) => {
      const node = new CanvasNodeStore({
        id: end,
        kind: `${end}_node`,
        data: { ...stored[index], rfNode: { position: places[index]! } },
        makeSections$: cell((own: CanvasNodeStore) => this.#sections.ofEnd(own, end)),
        showSettings$: this.#showSettings$,
      });
      return [end, node];
    });
  }
}
