/*
 * Checks which file name a picture is saved under, from the sent name down to a generated one, and
 * that its key holds while others are added.
 */
import { expect, test } from "vitest";
import { type Picture, pictureFileName, pictureKeys } from "./picture";

const url = "https://files.test/8f2c/upload";

test.each<[name: string, picture: Picture]>([
  ["shore.png", { url, attachment: { url, name: " shore.png " } }],
  ["shore.png", { url, alt: "shore.png" }],
  ["upload", { url, alt: "A quiet shore" }],
  ["lake é.jpg", { url: "https://files.test/lake%20%C3%A9.jpg?size=2" }],
  ["generated-image.jpg", { url: "data:image/jpeg;base64,AA" }],
])("a picture is saved as %s", (name, picture) => {
  expect(pictureFileName(picture)).toBe(name);
});

// The addresses a, b, a get the keys "a", "b" and "2 a"; a c in front changes none of them, as
// only equal addresses are counted.
test("pictures are known again when another one comes before them, also one that stands there twice", () => {
  const keysOf = (...urls: readonly string[]) => pictureKeys(urls.map((address) => ({ url: address })));
  const before = keysOf("a", "b", "a");
  expect(new Set(before).size).toBe(3);
  expect(keysOf("c", "a", "b", "a").slice(1)).toEqual(before);
});
