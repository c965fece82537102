import { cell, derive, deriveWritable, type Readable, type Writable } from "#/base/cell";
import { deriveOwnedChildren } from "#/base/derive-children";
import { equalData } from "#/base/equality";
import { type Disposable, DisposableBag } from "#/base/lifetime";
import type { DesignerServices } from "#/pages/designer/core/designer-services";
import { bindDesignerView, type DesignerViewCells } from "#/pages/designer/core/designer-view";
import { CanvasNodeStore } from "#/pages/designer/core/graph/canvas-node-store";
import { foldedSides } from "#/pages/designer/core/sections/handle-entries";
import type { ShowSettings } from "#/pages/designer/core/sections/section-store";
import type { NodeMeta } from "#/pages/flow/model/package/node-meta";
import type { TaskBlockMeta } from "#/pages/flow/model/package/task-block-meta";
import { createBlockSections } from "./block-sections";

/** A task block as its author defines it: one node that shows what all nodes of the block take and give. */
export class TaskBlockDesigner implements Disposable {
  readonly block: TaskBlockMeta;
  readonly services: DesignerServices;
  readonly editable: boolean;
  readonly node: CanvasNodeStore;
  /** With what each slot gives to the flow that fills it, and takes from there. */
  readonly slots$: Readable<readonly CanvasNodeStore[]>;
  readonly view: DesignerViewCells;

  /** The settings panel that is open, and the slot that it is about: none for the block itself. */
  readonly #openSettings$ = cell<
    { readonly slotId: string | undefined; readonly settings: ShowSettings } | undefined
  >(undefined, equalData);
  readonly #bag = new DisposableBag();

  constructor(block: TaskBlockMeta, services: DesignerServices) {
    const { packageMeta } = block;
    const { ui } = block.manifest.$$;
    const folded = foldedSides(block.manifest.$);
    this.block = block;
    this.services = services;
    this.editable = packageMeta.writable;
    this.view = bindDesignerView(services.project.storage, "task", block.wsId);
    this.node = this.#bag.add(
      new CanvasNodeStore({
        id: block.manifestName,
        kind: "manifest_node",
        data: { contentWidth: ui.peek()?.default_width },
        makeSections$: cell((node: CanvasNodeStore) =>
          createBlockSections({ node, block, packageMeta, surroundings: services.handles, folded }),
        ),
        showSettings$: this.#showSettingsOf(undefined),
      }),
    );
    const slots = deriveOwnedChildren(
      () => block.nodes.values(),
      (slot) => this.#createSlot(slot),
    );
    this.slots$ = this.#bag.add(slots).items$;
    this.node.showSettings$.set({ scope: "node" });
    // New nodes of the block begin as wide as its author has made this one.
    this.#bag.add(
      this.node.ui.contentWidth$.subscribe((default_width) => {
        if (this.editable) ui.set({ ...ui.peek(), default_width });
      }),
    );
  }

  dispose(): void {
    this.#bag.dispose();
  }

  #createSlot({ nodeId, $ }: NodeMeta): CanvasNodeStore {
    const { packageMeta } = this.block;
    const surroundings = this.services.handles;
    const slot = new CanvasNodeStore({
      id: nodeId,
      kind: "manifest_node",
      data: undefined,
      makeSections$: derive(() => {
        const block = $.blockMeta.value;
        if (block?.blockType !== "slot") return undefined;
        return (node: CanvasNodeStore) => createBlockSections({ node, block, packageMeta, surroundings });
      }),
      showSettings$: this.#showSettingsOf(nodeId),
    });
    slot.openSections(); // under a new id they take the place of the former ones at once, and keep the focus there
    return slot;
  }

  /** The block and its slots open one panel between them: all would stand in the same place. */
  #showSettingsOf(slotId: string | undefined): Writable<ShowSettings | undefined> {
    return deriveWritable(
      () => {
        const open = this.#openSettings$.value;
        return open?.slotId === slotId ? open?.settings : undefined;
      },
      (settings) => this.#openSettings$.set(settings && { slotId, settings }),
      equalData,
    );
  }
}
