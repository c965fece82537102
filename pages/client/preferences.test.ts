/*
 * Runs the preferences against storage in memory, from stored texts to cell values and back, and
 * then lets a theme follow them. Each test makes its own cells, so none touches the ones that the
 * pages share.
 */
import { expect, test, vi } from "vitest";
import { observe } from "#/base/cell";
import { MemoryStorage } from "#/base/memory-storage";
import { createPreferences } from "./preferences";
import { ThemeService } from "./theme-service";

// Texts that can't be read fall back one by one: "sepia" becomes auto, "1" is not "true", and "zh"
// is no language here, so the locale decides.
test.each([
  { stored: {}, locale: "fr-FR", expected: ["auto", false, "en"] },
  {
    stored: {
      "zavik-web-prefers-color-scheme": "sepia",
      "zavik-web-experimental": "1",
      "zavik-web-lang": "zh",
    },
    locale: "zh-CN",
    expected: ["auto", false, "zh-CN"],
  },
  {
    stored: {
      "zavik-web-prefers-color-scheme": "dark",
      "zavik-web-experimental": "true",
      "zavik-web-lang": "en",
    },
    locale: "zh-CN",
    expected: ["dark", true, "en"],
  },
])("reads $stored on a $locale system, and writes only changes", ({ stored, locale, expected }) => {
  const storage = new MemoryStorage(Object.entries(stored));
  const { prefersColorScheme$, experimentalEnabled$, language$ } = createPreferences(storage, locale);
  expect([prefersColorScheme$.value, experimentalEnabled$.value, language$.value]).toEqual(expected);
  // Reading alone must not write: even "sepia" is still stored as it was.
  expect(Object.fromEntries(storage.texts)).toEqual(stored);

  prefersColorScheme$.set("light");
  language$.set(language$.value === "en" ? "zh-CN" : "en");
  // Passing through true makes the false a real change in rows that begin with false. Switching
  // off then removes the key instead of storing "false".
  experimentalEnabled$.set(true);
  experimentalEnabled$.set(false);
  expect(Object.fromEntries(storage.texts)).toEqual({
    "zavik-web-prefers-color-scheme": "light",
    "zavik-web-lang": language$.value,
  });
});

test("a preference lives on in memory when it can't be stored", () => {
  const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
  // Replaces just the writing; reading still works as in any `MemoryStorage`.
  const setItem = () => {
    throw new Error("quota exceeded");
  };
  const { prefersColorScheme$ } = createPreferences(Object.assign(new MemoryStorage(), { setItem }));
  prefersColorScheme$.set("dark");
  expect([prefersColorScheme$.value, warn.mock.calls.length]).toEqual(["dark", 1]);
});

test("the theme follows the system only while the preference is auto", () => {
  const system = Object.assign(new EventTarget(), { matches: false });
  // The new value travels on the event, while `system.matches` itself stays false throughout.
  const change = (matches: boolean) => system.dispatchEvent(Object.assign(new Event("change"), { matches }));
  const { prefersColorScheme$ } = createPreferences(new MemoryStorage());
  const theme = new ThemeService({ prefersColorScheme$, systemDark: system as unknown as MediaQueryList });
  const heard: boolean[] = [];
  const stop = observe(theme.$.darkMode, (dark) => heard.push(dark));
  change(true);
  prefersColorScheme$.set("dark");
  change(false);
  prefersColorScheme$.set("light");
  prefersColorScheme$.set("auto");
  change(true);
  theme.dispose();
  change(false);
  stop();
  // The first false is the state at the start. Choosing dark while it is dark adds nothing, nor
  // does the system's change under that choice; light gives false, auto finds the system light,
  // and the next change gives true. After `dispose` nothing more is heard.
  expect(heard).toEqual([false, true, false, true]);
});
