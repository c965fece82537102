/*
 * Joins the user's colour preference and the system's into one readable flag, and makes the
 * instance that the application shares as soon as the module loads. The system's changes reach a
 * cell through a media query listener. The flag reads that cell only while the preference is
 * `auto`.
 */
import { cell, derive, type Readable } from "#/base/cell";
import { type Disposable, DisposableBag } from "#/base/lifetime";
import { type ColorScheme, prefersColorScheme$ } from "./preferences";

interface ThemeOptions {
  readonly prefersColorScheme$: Readable<ColorScheme>;
  /** The system's own choice; absent outside a page. */
  readonly systemDark?: MediaQueryList;
}

/** Whether the page is dark: as the user chose, or as the system is. */
export class ThemeService implements Disposable {
  readonly $: { readonly darkMode: Readable<boolean> };

  readonly #bag = new DisposableBag();

  constructor(options: ThemeOptions) {
    const { prefersColorScheme$, systemDark = systemDarkQuery() } = options;
    // Where there is no media query this stays false, so `auto` then means light.
    const systemDark$ = cell(systemDark?.matches ?? false);
    const follow = (event: MediaQueryListEvent) => systemDark$.set(event.matches);
    systemDark?.addEventListener("change", follow);
    // Removing the listener takes the very function that was added, hence the shared `follow`.
    this.#bag.add(() => systemDark?.removeEventListener("change", follow));

    this.$ = {
      darkMode: derive(() => {
        const scheme = prefersColorScheme$.value;
        return scheme === "auto" ? systemDark$.value : scheme === "dark";
      }),
    };
  }

  dispose(): void {
    this.#bag.dispose();
  }
}

export const appTheme = new ThemeService({ prefersColorScheme$ });

function systemDarkQuery(): MediaQueryList | undefined {
  return globalThis.matchMedia?.("(prefers-color-scheme: dark)");
}
