import { cell, derive, observe, type Readable, type Writable } from "#/base/cell";
import { emptyFrozenArray } from "#/base/empty-frozen-array";
import { equalData, shallowEqual } from "#/base/equality";
import { type Disposable, DisposableBag } from "#/base/lifetime";
import { type CanvasNodeKind, toCanvasNodeId } from "../canvas-ids";
import type { Dimensions } from "../geometry";
import type { NodeUIData } from "../layout/node-ui-data";
import { NodeUIStore } from "../layout/node-ui-store";
import type { SectionType } from "../section-type";
import type { SectionStore, ShowSettings } from "../sections/section-store";

/** The sections of one node. Some come and go while it stands. */
export interface SectionSet extends Disposable {
  readonly sections$: Readable<readonly SectionStore[]>;
}

interface CanvasNodeOptions<Node> {
  readonly id: string;
  readonly kind: CanvasNodeKind;
  /** Its usual one, unless that shows another node. */
  readonly elementId?: string | undefined;
  readonly data: NodeUIData | undefined;
  /** What makes the sections; another function makes them anew. Nothing for a node without any. */
  readonly makeSections$: Readable<((node: Node) => SectionSet) | undefined>;
  /** Nodes that show the same handles open one panel between them. */
  readonly showSettings$?: Writable<ShowSettings | undefined>;
  /** Whether something is wrong that no section shows. */
  readonly hasOwnError$?: Readable<boolean>;
}

/** Whatever stands on the canvas with sections: a node, an end of a flow, or a block by itself. */
export class CanvasNodeStore implements Disposable {
  readonly nodeId: string;
  readonly canvasId: string;
  /** That of the element which shows it. */
  readonly elementId: string;
  readonly ui: NodeUIStore;
  readonly selected$ = cell(false);
  /** Its size when it was last drawn. */
  readonly measured$ = cell<Dimensions | undefined>(undefined, shallowEqual);
  readonly showSettings$: Writable<ShowSettings | undefined>;

  /** Empty until `openSections`. */
  readonly sections$: Readable<readonly SectionStore[]>;
  readonly hasError$: Readable<boolean>;

  protected readonly bag = new DisposableBag();
  readonly #sectionSet$ = cell<SectionSet | undefined>(undefined);
  readonly #makeSections$: Readable<((node: never) => SectionSet) | undefined>;
  #hasOpened = false;

  constructor(options: CanvasNodeOptions<never>) {
    const { id, kind, elementId, data, makeSections$, showSettings$, hasOwnError$ } = options;
    this.nodeId = id;
    this.canvasId = toCanvasNodeId(id, kind);
    this.elementId = elementId ?? this.canvasId;
    this.showSettings$ = showSettings$ ?? cell(undefined, equalData);
    this.#makeSections$ = makeSections$;
    this.sections$ = derive(() => this.#sectionSet$.value?.sections$.value ?? emptyFrozenArray);
    this.hasError$ = derive(
      () => hasOwnError$?.value === true || this.sections$.value.some(({ hasError$ }) => hasError$.value),
    );
    this.ui = new NodeUIStore(data, this.sections$);
  }

  /** Makes the sections, for whoever is about to look at them: a large flow shows few of its nodes at a time. */
  openSections(): void {
    if (this.#hasOpened) return;
    this.#hasOpened = true;
    this.bag.add(observe(this.#makeSections$, (make) => this.#replaceSections(make)));
  }

  /** Takes the place of another one, so that people go on in it as if nothing had happened. */
  replace(former: CanvasNodeStore): void {
    this.selected$.set(former.selected$.peek());
    this.measured$.set(former.measured$.peek());
    this.showSettings$.set(former.showSettings$.peek());
    if (former.#hasOpened) this.openSections();
  }

  findSection<Section extends SectionStore>(...types: readonly SectionType[]): Section | undefined {
    this.openSections();
    return this.sections$.peek().find(({ type }) => types.includes(type)) as Section | undefined;
  }

  dispose(): void {
    this.bag.dispose();
    this.#sectionSet$.peek()?.dispose();
  }

  #replaceSections(make: ((node: never) => SectionSet) | undefined): void {
    this.ui.rememberSections();
    const former = this.#sectionSet$.peek();
    this.#sectionSet$.set(make?.(this as never));
    former?.dispose();
  }
}
