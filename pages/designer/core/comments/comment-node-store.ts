import { cell, derive, type Readable } from "#/base/cell";
import { shallowEqual } from "#/base/equality";
import type { PackageTranslations } from "#/pages/flow/model/translations/package-translations";
import { translateFrom, translationKeyOf } from "#/pages/flow/model/translations/translation-tables";
import { toCanvasNodeId } from "../canvas-ids";
import type { Dimensions } from "../geometry";
import type { NodeUIData } from "../layout/node-ui-data";
import { NodeUIStore } from "../layout/node-ui-store";

/** A note on the canvas. Its text is markdown, and stands in the layout alone. */
export class CommentNodeStore {
  readonly nodeId: string;
  readonly canvasId: string;
  readonly elementId: string;
  readonly ui: NodeUIStore;
  readonly selected$ = cell(false);
  /** Its size when it was last drawn. */
  readonly measured$ = cell<Dimensions | undefined>(undefined, shallowEqual);
  /** Whether the markdown shows instead of what it says. */
  readonly showsSource$ = cell(false);
  /** Its texts can be read in another language than that of the interface. */
  readonly language$ = cell<string | undefined>(undefined);
  readonly $: {
    readonly title: Readable<string | undefined>;
    readonly content: Readable<string>;
    /** The key of its text in the package's translations. */
    readonly translationKey: Readable<string | undefined>;
  };

  readonly #translations: PackageTranslations;

  constructor(id: string, data: NodeUIData | undefined, translations: PackageTranslations) {
    this.nodeId = id;
    this.elementId = this.canvasId = toCanvasNodeId(id, "comment_node");
    this.ui = new NodeUIStore(data);
    this.#translations = translations;
    const read = (text: string | undefined): string | undefined => {
      const key = translationKeyOf(text);
      if (key === undefined) return text;
      return translateFrom(translations.tables, this.#languageNow(), key);
    };
    this.$ = {
      title: derive(() => read(this.ui.title$.value) ?? this.ui.title$.value),
      content: derive(() => read(this.ui.content$.value) ?? ""),
      translationKey: derive(() => translationKeyOf(this.ui.content$.value)),
    };
  }

  /** Takes the place of another one, so that people go on in it as if nothing had happened. */
  replace(former: CommentNodeStore): void {
    this.selected$.set(former.selected$.peek());
    this.measured$.set(former.measured$.peek());
    this.showsSource$.set(former.showsSource$.peek());
    this.language$.set(former.language$.peek());
  }

  /** Changes what people read, in the language in which they read it. */
  setContent(text: string): void {
    this.#translations.setField(this.ui.content$, text, this.#languageNow());
  }

  /** Keeps the text among the package's translations from now on, so that it can be told in two languages. */
  makeTranslatable(): void {
    const content = this.ui.content$.peek() ?? "";
    if (translationKeyOf(content) !== undefined) return;
    const key = this.#translations.add(content, `comment:${this.nodeId}:content`);
    if (key !== undefined) this.ui.content$.set(`%${key}%`);
  }

  #languageNow(): string {
    return this.language$.value ?? this.#translations.language$.value;
  }
}
