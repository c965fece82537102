import { derive, type Readable } from "#/base/cell";
import { deriveOwnedChildren } from "#/base/derive-children";
import { sameItems } from "#/base/equality";
import { DisposableBag } from "#/base/lifetime";
import type { SectionSet } from "#/pages/designer/core/graph/canvas-node-store";
import {
  ContentSectionStore,
  type ContentSectionType,
} from "#/pages/designer/core/sections/content-section-store";
import type { HandleSectionStore } from "#/pages/designer/core/sections/handle-section-store";
import type { SectionStore } from "#/pages/designer/core/sections/section-store";
import type { PackageMeta } from "#/pages/flow/model/package/package-meta";

type SomeSections = SectionStore | Readable<readonly SectionStore[]>;

/** Gathers the sections of a node in their order. What is added lives as long as they do. */
export class Sections implements SectionSet {
  readonly sections$: Readable<readonly SectionStore[]>;

  readonly #parts: SomeSections[] = [];
  readonly #bag = new DisposableBag();

  constructor() {
    this.sections$ = derive(
      () => this.#parts.flatMap((part) => ("type" in part ? [part] : part.value)),
      sameItems,
    );
  }

  add<Section extends SectionStore>(section: Section): Section {
    this.#parts.push(section);
    return this.#bag.add(section);
  }

  /** One section for each key, for as long as that is there. */
  addEach<K>(keysOf: () => Iterable<K>, make: (key: K) => SectionStore): void {
    const children = this.#bag.add(deriveOwnedChildren(keysOf, make));
    this.#parts.push(children.items$);
  }

  /** A section for each input whose editor a package brings. The inputs stand in a manifest of `owner`. */
  addWidgets(inputs: HandleSectionStore, owner: PackageMeta, stored: unknown): void {
    this.addEach(
      () => inputs.widgetHandles$.value,
      (row) =>
        new ContentSectionStore("inputHandle", { inputs, row, owner }, stored, {
          id: row.name,
          hasError$: derive(() => row.error$.value !== undefined),
        }),
    );
  }

  /** A section around a file that may change, or not be there. */
  addContent(type: ContentSectionType, path$: Readable<string | undefined>, stored: unknown): void {
    this.addEach(
      () => (path$.value ? [path$.value] : []),
      (path) => new ContentSectionStore(type, { path }, stored),
    );
  }

  dispose(): void {
    this.#bag.dispose();
  }
}
