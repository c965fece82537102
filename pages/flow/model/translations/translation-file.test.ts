/*
 * Checks that a file beyond the length limit leaves its table empty and locked.
 */
import { expect, test } from "vitest";
import { TranslationFile, UnreadableTextsError } from "./translation-file";

test("hundreds of thousands of texts aren't read, and stay as they are", () => {
  const file = new TranslationFile("tea/zv-locales/en.json", true);
  // Each entry takes at least 14 characters, so 200,000 exceed the 2,000,000 allowed.
  const texts = Array.from({ length: 200_000 }, (_, index) => [`key-${index}`, "Tea"]);
  file.expectText()(JSON.stringify(Object.fromEntries(texts)));
  expect(file.table$.peek()).toEqual({});
  expect(() => file.table$.set({ tea: "Tea" })).toThrow(UnreadableTextsError);
});
