/*
 * Checks how texts move between pairs of language tables when manifest data is copied. Each pair
 * is made of cells, which the copying functions fill in place, so a test compares both the
 * references they answer and what the tables hold afterwards.
 */
import { expect, test } from "vitest";
import { cell } from "#/base/cell";
import { countWork } from "#/base/count-work";
import { copyTranslation, withOwnTexts } from "./copy-translation";
import type { TranslationTable } from "./translation-tables";

const tables = (en: TranslationTable, chinese: TranslationTable) => ({
  en: cell(en),
  "zh-CN": cell(chinese),
});

test("a text that goes to another package takes its translations along, and replaces none there", () => {
  const source = tables({ name: "Name" }, { name: "名称", only: "仅" });
  const target = tables({}, { name: "别的" });
  // The target has "name" in Chinese only, yet that takes the key for both languages, so both
  // copies go under "name2".
  const copied = ["%name%", "%only%", "%lost%", "plain", undefined].map((text) =>
    copyTranslation(text, source, target),
  );
  expect(copied).toEqual(["%name2%", "%only%", undefined, "plain", undefined]);
  expect([target.en.peek(), target["zh-CN"].peek()]).toEqual([
    { name2: "Name" },
    { name: "别的", name2: "名称", only: "仅" },
  ]);
  // Within the same tables the reference stays valid and nothing is copied; without a target it
  // has nowhere to go.
  expect([copyTranslation("%name%", source, source), copyTranslation("%name%", source, undefined)]).toEqual([
    "%name%",
    undefined,
  ]);
});

test("a copy within a package gets texts of its own in both languages", () => {
  const own = tables({ name: "Name" }, { name: "名称" });
  expect(withOwnTexts(["%name%", "%lost%", "plain"], own)).toEqual(["%name2%", "%lost%", "plain"]);
  expect(own["zh-CN"].peek()).toEqual({ name: "名称", name2: "名称" });
});

test("thousands of texts come along in a moment, each under a key of its own", () => {
  const keys = Array.from({ length: 8000 }, (_, index) => `k${index}`);
  const target = tables({ k0: "Another" }, {});
  const workedMs = countWork();
  const copy = withOwnTexts(
    keys.map((key) => `%${key}%`),
    target,
    { en: Object.fromEntries(keys.map((key) => [key, key])) },
  );
  expect(workedMs()).toBeLessThan(1000);
  // Had "k0" kept its key, its place would show "Another" or that text would be overwritten.
  expect(copy.map((text) => target.en.peek()[text.slice(1, -1)])).toEqual(keys);
});
