/*
 * Turns stored texts into cells that hold the user's choices, and changes of these cells back into
 * texts. Every `read` accepts whatever it finds and falls back to a default, so a missing or
 * unknown text does no harm.
 */
import type { Writable } from "#/base/cell";
import { persistedCell, type TextStorage } from "#/base/persisted-cell";
import { isLanguage, type Language, languageOfLocale } from "#/texts/language";

export type ColorScheme = "light" | "dark" | "auto";

export interface Preferences {
  readonly prefersColorScheme$: Writable<ColorScheme>;
  readonly experimentalEnabled$: Writable<boolean>;
  /** The language of the system until the user chooses one. */
  readonly language$: Writable<Language>;
}

/** What the user chose for these pages, kept across restarts. */
export function createPreferences(
  storage?: TextStorage,
  locale = Intl.DateTimeFormat().resolvedOptions().locale,
): Preferences {
  return {
    prefersColorScheme$: persistedCell<ColorScheme>({
      key: "zavik-web-prefers-color-scheme",
      read: (text) => (text === "light" || text === "dark" ? text : "auto"),
      write: (scheme) => scheme,
      storage,
    }),
    experimentalEnabled$: persistedCell({
      key: "zavik-web-experimental",
      read: (text) => text === "true",
      // Off is the default, so it is kept as the absence of the key.
      write: (enabled) => (enabled ? "true" : undefined),
      storage,
    }),
    language$: persistedCell({
      key: "zavik-web-lang",
      // The fallback is not written, so a changed system language shows at the next start until
      // the user chooses.
      read: (text) => (isLanguage(text) ? text : languageOfLocale(locale)),
      write: (language) => language,
      storage,
    }),
  };
}

export const { prefersColorScheme$, experimentalEnabled$, language$ } = createPreferences();
