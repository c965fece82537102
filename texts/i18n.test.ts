/*
 * Checks the switching of I18n with one small text: an observer of t$ hears of each switch while a
 * language is loaded just once, and a load that finishes late doesn't replace a newer choice.
 */
import { expect, test, vi } from "vitest";
import { observe } from "#/base/cell";
import { I18n } from "./i18n";
import type { Language } from "./language";

/**
 * Used only through typeof, to fix the keys that t accepts; the words shown in the tests come from
 * the load functions.
 */
const source = { hello: { en: "Hello", zh: "你好" } } as const;

test("a language loads once, and tells whoever shows its texts", async () => {
  const load = vi.fn(async (language: Language) => ({ hello: language === "en" ? "Hello" : "你好" }));
  const i18n = await I18n.create<typeof source>(load, "en");
  const shown: string[] = [];
  // The first "Hello" in shown comes from observing itself, before any switch; the three switches
  // below add the other entries.
  const stop = observe(i18n.t$, (t) => shown.push(t("hello")));
  for (const language of ["zh-CN", "en", "zh-CN"] as const) await i18n.switchLang(language);
  expect(shown).toEqual(["Hello", "你好", "Hello", "你好"]);
  // One load is for "en" in create and one for the first "zh-CN". The other two switches find
  // their texts in the map.
  expect(load).toHaveBeenCalledTimes(2);
  stop();
});

test("a slow load never undoes the newer choice", async () => {
  let finish: (texts: { hello: string }) => void;
  // A promise runs its executor at once, so finish is already set when the test calls it further
  // down.
  const chinese = new Promise<{ hello: string }>((resolve) => (finish = resolve));
  const i18n = await I18n.create<typeof source>(
    async (language) => (language === "en" ? { hello: "Hello" } : chinese),
    "en",
  );
  // Not awaited on purpose: this switch has to hang on its load while the switch to "en", whose
  // texts are already there, goes through.
  const slow = i18n.switchLang("zh-CN");
  await i18n.switchLang("en");
  finish!({ hello: "你好" });
  // Waits until the outdated switch has settled, or the check below could pass before the late
  // texts had a chance to do harm.
  await slow;
  expect([i18n.lang, i18n.t("hello")]).toEqual(["en", "Hello"]);
});
