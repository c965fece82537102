/*
 * Checks how a field gains, changes and loses its translation key, using real translation tables
 * in memory. Each test fills the tables, runs one of the editing functions on a cell that stands
 * for the field, and compares the field with both tables.
 */
import { expect, test } from "vitest";
import { cell } from "#/base/cell";
import { withOwnTexts } from "#/pages/flow/model/translations/copy-translation";
import { PackageTranslations } from "#/pages/flow/model/translations/package-translations";
import { enableTranslation, removeTranslation, renameTranslation } from "./translation-editing";

/**
 * The release callback only records references, so a test can tell which ones were given up and in
 * what order. The read function returns the English table first, then the Chinese one.
 */
function open(language: string, en: Record<string, string>, zh: Record<string, string>) {
  const translations = new PackageTranslations("/package", cell(language), true);
  const { tables } = translations;
  tables.en.set(en);
  tables["zh-CN"].set(zh);
  const released: string[] = [];
  const editing = { translations, release: (reference: string) => void released.push(reference) };
  return { editing, released, read: () => [tables.en.peek(), tables["zh-CN"].peek()] };
}

test.each([
  ["en", "天气", {}, { key: "天气" }],
  ["zh-CN", "Weather", { key: "Weather" }, {}],
  ["en", "Today’s café", { key: "Today’s café" }, {}],
  ["zh-CN", "Café", {}, { key: "Café" }],
])("in %s, %s goes to the table of its own language where its letters tell it", (language, text, en, zh) => {
  const { editing, read } = open(language, {}, {});
  const text$ = cell<string | undefined>(text);
  // With both tables empty the hint itself becomes the key, hence "%key%" below.
  enableTranslation(editing, text$, "key");
  expect([text$.peek(), ...read()]).toEqual(["%key%", en, zh]);
});

test("a text stays in its field, and a copy has its text, while the file of its language is broken", () => {
  const { editing } = open("en", { title: "Title" }, { title: "标题" });
  const { en } = editing.translations.files;
  en.takeText();
  // The trailing comma makes this invalid JSON, which is what breaks the English file.
  en.expectText()('{"title": "Title",}');
  const text$ = cell<string | undefined>("My long thought");
  // The error comes out of adding the text, before the field is set, so the field never refers to
  // a key that has no text.
  expect(() => enableTranslation(editing, text$)).toThrow("zv-locales/en.json");
  expect(text$.peek()).toBe("My long thought");
  expect(withOwnTexts("%title%", editing.translations.tables)).toBe("Title");
});

test("another key takes the texts along, and keeps those that it has", () => {
  const { editing, released, read } = open("en", { a: "A", b: "B" }, { a: "甲" });
  const text$ = cell<string | undefined>("%a%");
  // This name is refused before anything is touched, so neither the field nor the released list
  // shows a trace of it.
  renameTranslation(editing, text$, "a", "__proto__");
  // English has "B" under b already and keeps it; Chinese has nothing there, so "甲" is copied from
  // a. The old entries stay, and only the reference "%a%" is released.
  renameTranslation(editing, text$, "a", "b");
  expect([text$.peek(), ...read()]).toEqual(["%b%", { a: "A", b: "B" }, { a: "甲", b: "甲" }]);
  expect(released).toEqual(["%a%"]);
});

test.each([
  ["zh-CN", { a: "A" }, { a: "甲" }, "甲"],
  ["en", {}, { a: "甲" }, "甲"],
  ["en", {}, {}, undefined],
])("without its translation, a field in %s keeps the text that people saw", (language, en, zh, text) => {
  const { editing } = open(language, en as Record<string, string>, zh as Record<string, string>);
  const text$ = cell<string | undefined>("%a%");
  // In the last case no table has the key, so what is displayed is the reference itself, and the
  // field becomes undefined rather than "%a%".
  removeTranslation(editing, text$);
  expect(text$.peek()).toBe(text);
});
