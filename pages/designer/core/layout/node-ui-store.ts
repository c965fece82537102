import { cell, derive, type Readable, type Writable } from "#/base/cell";
import { equalData, shallowEqual } from "#/base/equality";
import { groupBy } from "#/base/group-by";
import { fieldsOf } from "#/base/read-fields";
import type { XYPosition } from "../geometry";
import type { SectionStore } from "../sections/section-store";
import type { NodeUIData } from "./node-ui-data";

const noSections$ = cell<readonly SectionStore[]>([]);

/** How one node or comment looks: its place, its width, and what its sections remember. */
export class NodeUIStore {
  /** Nothing while it has no place yet. */
  readonly position$: Writable<XYPosition | undefined>;
  readonly contentWidth$: Writable<number | undefined>;
  readonly title$: Writable<string | undefined>;
  readonly content$: Writable<string | undefined>;
  /** All of it, as it is saved. */
  readonly uiData$: Readable<NodeUIData>;

  readonly #sections$: Readable<readonly SectionStore[]>;
  readonly #remembered$: Writable<Readonly<Record<string, unknown>>>;

  constructor(data: NodeUIData = {}, sections$: Readable<readonly SectionStore[]> = noSections$) {
    this.#sections$ = sections$;
    this.#remembered$ = cell(data.sections ?? {});
    this.position$ = cell(data.rfNode?.position, shallowEqual);
    this.contentWidth$ = cell(data.contentWidth);
    this.title$ = cell(data.title);
    this.content$ = cell(data.content);
    this.uiData$ = derive(() => {
      const position = this.position$.value;
      return {
        contentWidth: this.contentWidth$.value,
        rfNode: position && { position },
        title: this.title$.value,
        content: this.content$.value,
        sections: this.#sectionStates(),
      };
    }, equalData);
  }

  /** Gives it another look. Sections that are there keep theirs. */
  setUIData({ contentWidth, rfNode, title, content, sections }: NodeUIData): void {
    this.position$.set(rfNode?.position);
    this.contentWidth$.set(contentWidth);
    this.title$.set(title);
    this.content$.set(content);
    this.#remembered$.set(sections ?? {});
  }

  /** What a section remembered when it was last there. */
  sectionState(type: string): unknown {
    return this.#remembered$.peek()[type];
  }

  /** Call it before sections go: those that take their place begin as these were. */
  rememberSections(): void {
    this.#remembered$.set(this.#sectionStates() ?? {});
  }

  /** A section that isn't there just now keeps what it remembered. */
  #sectionStates(): NodeUIData["sections"] {
    const states = { ...this.#remembered$.value };
    const sections = this.#sections$.value;
    for (const { type, id, uiState$ } of sections) if (id === undefined) states[type] = uiState$.value;
    const sectionsWithIds = sections.filter(({ id }) => id !== undefined);
    // A node may have thousands of one type.
    for (const [type, own] of groupBy(sectionsWithIds, (section) => section.type)) {
      const byId = Object.fromEntries(own.map(({ id, uiState$ }) => [id, uiState$.value]));
      states[type] = { ...fieldsOf(states[type]), ...byId };
    }
    return Object.values(states).some((state) => state !== undefined) ? states : undefined;
  }
}
