import type { Disposable } from "#/base/lifetime";
import type { PackageTranslations } from "./package-translations";
import { translationKeysIn } from "./translation-tables";

const cleanDelayMs = 200;

/** Takes texts out of a package's tables once nobody refers to them any more. */
export class UnusedTranslations implements Disposable {
  readonly #translations: PackageTranslations;
  readonly #readTexts: () => Promise<readonly string[]>;
  readonly #candidates = new Set<string>();
  #timer: ReturnType<typeof setTimeout> | undefined;

  /** `readTexts` answers all places where a reference may stand, and fails when it can't read them all. */
  constructor(translations: PackageTranslations, readTexts: () => Promise<readonly string[]>) {
    this.#translations = translations;
    this.#readTexts = readTexts;
  }

  /** Something has been removed, and this was in it. */
  release(data: unknown): void {
    for (const key of translationKeysIn(data)) this.#candidates.add(key);
    if (this.#candidates.size === 0) return;
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => void this.#clean(), cleanDelayMs);
  }

  dispose(): void {
    clearTimeout(this.#timer);
    this.#candidates.clear();
  }

  async #clean(): Promise<void> {
    const keys = [...this.#candidates];
    this.#candidates.clear();
    try {
      const texts = await this.#readTexts();
      // Each text is read once, however many keys there are. One with such a sign in it stays.
      const named = new Set(texts.flatMap((text) => text.split("%")));
      const unused = keys.filter((key) => !key.includes("%") && !named.has(key));
      if (unused.length > 0) this.#translations.remove(new Set(unused));
    } catch (error) {
      // Better a text too many than one that somebody needs.
      console.warn("[UnusedTranslations] texts were kept, since not all files could be read", error);
    }
  }
}
