import { type CallableEvent, createEvent, sendEvent } from "#/base/callable-event";
import { type Disposable, DisposableBag } from "#/base/lifetime";
import { type ReadableMap, ReactiveMap } from "#/base/reactive-map";
import type { NodeMeta } from "#/pages/flow/model/package/node-meta";
import { toCanvasNodeId } from "../canvas-ids";
import type { Dimensions } from "../geometry";
import type { DesignerUIStore } from "../layout/designer-ui-store";
import type { NodeUIData } from "../layout/node-ui-data";
import { freePlace, placesBeside } from "../layout/place-nodes";
import type { NodeStore } from "./node-store";

/** What a store is made of, beside what all of a flow share. */
export type NodeBeginning = Pick<
  ConstructorParameters<typeof NodeStore>[0],
  "meta" | "data" | "elementId" | "run"
>;

interface FollowedNodesOptions {
  readonly metas: ReadableMap<string, NodeMeta>;
  readonly layout: DesignerUIStore;
  readonly create: (beginning: NodeBeginning) => NodeStore;
  /** Those of a designer in whose place this one comes. */
  readonly former: ReadonlyMap<string, NodeStore> | undefined;
}

interface Renaming {
  readonly node: NodeStore;
  readonly data: NodeUIData;
}

/**
 * Keeps the store of each node of a flow for as long as the node is there. Where one becomes another, since it has changed
 * its kind or its id, the new one stands in its place on the canvas: people go on there with what they were doing.
 */
export class FollowedNodes implements Disposable {
  readonly stores: ReadableMap<string, NodeStore>;
  /** A node in which people may be at work stands this much lower from now on. */
  readonly onMadeRoom: CallableEvent<number> = createEvent();

  readonly #stores = new ReactiveMap<string, NodeStore>([], { onRemoved: (node) => node.dispose() });
  readonly #options: FollowedNodesOptions;
  /** The nodes that are about to get other ids, by these. */
  readonly #renamings = new Map<string, Renaming>();
  /** Elements that show other nodes than those whose ids they have. */
  readonly #takenElementIds = new Set<string>();
  readonly #bag = new DisposableBag();

  constructor(options: FollowedNodesOptions) {
    this.stores = this.#stores;
    this.#options = options;
    this.#follow(options.former);
    this.#bag.add(this.#stores);
    this.#bag.add(this.onMadeRoom);
    this.#bag.add(options.metas.subscribe(() => this.#follow()));
  }

  /** Call it before the flow says so. The former id may go to another node at the same time. */
  expectRename(id: string, newId: string): void {
    const node = this.#stores.peek(id);
    if (!node) return;
    this.#renamings.set(newId, { node, data: node.ui.uiData$.peek() });
    for (const own of [id, newId]) this.#options.layout.forget("nodes", own);
  }

  dispose(): void {
    this.#bag.dispose();
  }

  #follow(former = this.#stores.$.peek()): void {
    const metas = [...this.#options.metas.$.peek().values()];
    const renamed = this.#takeRenamings(metas);
    const leftIds = new Set(Array.from(renamed.values(), ({ node }) => node.nodeId));
    const { layout } = this.#options;
    const formerOf = (id: string) => renamed.get(id)?.node ?? (leftIds.has(id) ? undefined : former.get(id));
    // Whoever has renamed a node may have moved it, too: then its file knows that already.
    const dataOf = (id: string) =>
      renamed.has(id) || leftIds.has(id)
        ? (layout.remembered("nodes", id) ?? renamed.get(id)?.data)
        : layout.dataOf("nodes", id);
    const looks = placeAll(
      metas.map(({ nodeId: id }) => [id, dataOf(id), formerOf(id)?.measured$.peek()] as const),
    );
    for (const [id, { node }] of renamed) this.#makeRoom(id, node, looks);
    this.#stores.replace(
      metas.map((meta) => {
        const id = meta.nodeId;
        const known = formerOf(id);
        return [id, known?.meta === meta ? known : this.#create(meta, looks.get(id)!, known)];
      }),
    );
  }

  /** Another window has added the node that has the former id now: at the same time, and perhaps at the same place. */
  #makeRoom(id: string, { nodeId: formerId, measured$ }: NodeStore, looks: Map<string, NodeUIData>): void {
    const measured = measured$.peek();
    const placeOf = (own: string) => looks.get(own)?.rfNode?.position;
    const [place, other] = [placeOf(id)!, placeOf(formerId)];
    if (!other || freePlace(place, [{ position: other, measured }]).y === place.y) return;
    const others = [...looks.keys()].filter((own) => own !== id);
    const free = freePlace(
      place,
      others.map((own) => ({
        position: placeOf(own)!,
        measured: this.#stores.peek(own)?.measured$.peek() ?? measured,
      })),
    );
    looks.set(id, { ...looks.get(id), rfNode: { position: free } });
    sendEvent(this.onMadeRoom, free.y - place.y);
  }

  #takeRenamings(metas: readonly NodeMeta[]): ReadonlyMap<string, Renaming> {
    const renamed = new Map<string, Renaming>();
    if (this.#renamings.size === 0) return renamed;
    for (const { nodeId } of metas) {
      const renaming = this.#renamings.get(nodeId);
      if (renaming) renamed.set(nodeId, renaming);
      this.#renamings.delete(nodeId);
    }
    return renamed;
  }

  #create(meta: NodeMeta, data: NodeUIData, former: NodeStore | undefined): NodeStore {
    const elementId = former?.elementId ?? this.#freeElementId(meta.nodeId);
    const node = this.#options.create({ meta, data, elementId, run: former?.run });
    if (!former) return node;
    if (elementId !== node.canvasId) this.#takenElementIds.add(elementId);
    node.replace(former);
    return node;
  }

  #freeElementId(nodeId: string): string {
    let id = toCanvasNodeId(nodeId);
    while (this.#takenElementIds.has(id)) id += "'";
    return id;
  }
}

type SomeNode = readonly [id: string, data: NodeUIData | undefined, measured: Dimensions | undefined];

/** How nodes look, with a place for each that has none. */
function placeAll(nodes: readonly SomeNode[]): Map<string, NodeUIData> {
  const standing = nodes.flatMap(([, data, measured]) => {
    const position = data?.rfNode?.position;
    return position ? { position, measured } : [];
  });
  const places = placesBeside(standing, nodes.length - standing.length).values();
  return new Map(
    nodes.map(([id, data]) => [
      id,
      data?.rfNode ? data : { ...data, rfNode: { position: places.next().value! } },
    ]),
  );
}
