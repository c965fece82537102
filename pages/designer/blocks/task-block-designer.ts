import { cell } from "#/base/cell";
import { type Disposable, DisposableBag } from "#/base/lifetime";
import type { DesignerServices } from "#/pages/designer/core/designer-services";
import { bindDesignerView, type DesignerViewCells } from "#/pages/designer/core/designer-view";
import { CanvasNodeStore } from "#/pages/designer/core/graph/canvas-node-store";
import type { TaskBlockMeta } from "#/pages/flow/model/package/task-block-meta";
import { createBlockCards } from "./block-cards";

/** A task block as its author defines it: one node that shows what all nodes of the block take and give. */
export class TaskBlockDesigner implements Disposable {
  readonly block: TaskBlockMeta;
  readonly services: DesignerServices;
  readonly editable: boolean;
  readonly node: CanvasNodeStore;
  readonly view: DesignerViewCells;

  readonly #bag = new DisposableBag();

  constructor(block: TaskBlockMeta, services: DesignerServices) {
    const { ui } = block.manifest.$$;
    this.block = block;
    this.services = services;
    this.editable = block.packageMeta.writable;
    this.view = bindDesignerView(services.project.storage, "task", block.wsId);
    this.node = this.#bag.add(
      new CanvasNodeStore({
        id: block.manifestName,
        kind: "manifest_node",
        data: { contentWidth: ui.peek()?.default_width },
        makeCards$: cell((node: CanvasNodeStore) =>
          createBlockCards({ node, block, surroundings: services.handles }),
        ),
      }),
    );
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
}
