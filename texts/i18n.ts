import { cell, derive, type Readable } from "#/base/cell";
import { LatestRequest } from "#/base/latest-request";
import type { Language } from "./language";
import type { Texts, TextSource } from "./text-source";
import { createTranslate, type Translate } from "./translate";

type LoadTexts = (language: Language) => Promise<Texts>;

/** The texts of the current language. A language loads when it is first needed, and then stays. */
export class I18n<Source extends TextSource> {
  readonly lang$: Readable<Language>;
  readonly t$: Readable<Translate<Source>>;

  readonly #current$;
  readonly #load: LoadTexts;
  readonly #loaded = new Map<Language, Translate<Source>>();
  readonly #switching = new LatestRequest();

  /** Answers once the texts of `language` are there. */
  static async create<Source extends TextSource>(load: LoadTexts, language: Language): Promise<I18n<Source>> {
    return new I18n<Source>(load, language, createTranslate(await load(language)));
  }

  private constructor(load: LoadTexts, language: Language, t: Translate<Source>) {
    this.#load = load;
    this.#loaded.set(language, t);
    this.#current$ = cell({ language, t });
    this.lang$ = derive(() => this.#current$.value.language);
    this.t$ = derive(() => this.#current$.value.t);
  }

  get lang(): Language {
    return this.lang$.peek();
  }

  get t(): Translate<Source> {
    return this.t$.peek();
  }

  /** Makes `language` the current one. When its texts can't be loaded, everything stays as it was. */
  async switchLang(language: Language): Promise<void> {
    await this.#switching.run(
      () => this.#translateIn(language),
      (t) => this.#current$.set({ language, t }),
    );
  }

  async #translateIn(language: Language): Promise<Translate<Source>> {
    let t = this.#loaded.get(language);
    if (!t) {
      t = createTranslate(await this.#load(language));
      this.#loaded.set(language, t);
    }
    return t;
  }
}
