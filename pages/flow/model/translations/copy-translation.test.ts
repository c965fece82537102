import { expect, test } from "vitest";
import { cell } from "#/base/cell";
import { copyTranslation } from "./copy-translation";
import type { TranslationTable } from "./translation-tables";

const tables = (en: TranslationTable, chinese: TranslationTable) => ({
  en: cell(en),
  "zh-CN": cell(chinese),
});

test("a text that goes to another package takes its translations along, and replaces none there", () => {
  const source = tables({ name: "Name" }, { name: "名称", only: "仅" });
  const target = tables({}, { name: "别的" });
  const copied = ["%name%", "%only%", "%lost%", "plain", undefined].map((text) =>
    copyTranslation(text, source, target),
  );
  expect(copied).toEqual(["%name2%", "%only%", undefined, "plain", undefined]);
  expect([target.en.peek(), target["zh-CN"].peek()]).toEqual([
    { name2: "Name" },
    { name: "别的", name2: "名称", only: "仅" },
  ]);
  expect([copyTranslation("%name%", source, source), copyTranslation("%name%", source, undefined)]).toEqual([
    "%name%",
    undefined,
  ]);
});
