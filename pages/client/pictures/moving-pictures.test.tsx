/*
 * Checks which moving pictures are held when they have too many points together, and that removed
 * ones stop counting.
 */
import { expect, test } from "vitest";
import { noop } from "#/base/noop";
import { watchMotion } from "./moving-pictures";

test("of the pictures that move the latest go on, and there is room again when they are gone", () => {
  const held: string[] = [];
  const show = (name: string, type: string) => {
    const image = document.createElement("img");
    // Padded to 40 bytes, since fewer than 30 tell nothing about motion.
    image.src = `data:image/${type};base64,${btoa(type === "gif" ? "GIF89a".padEnd(40) : "\xff\xd8".padEnd(40))}`;
    // Each has 5,760,000 points: two fit within the limit, a third goes beyond it.
    Object.defineProperties(image, { naturalWidth: { value: 2400 }, naturalHeight: { value: 2400 } });
    document.body.append(image);
    watchMotion(image, image.src, { hold: () => held.push(name), show: noop });
  };
  for (const name of ["first", "second"]) show(name, "gif");
  for (const name of ["photo", "other photo"]) show(name, "jpeg");
  expect(held).toEqual([]);
  show("third", "gif");
  expect(held).toEqual(["first"]);
  // Pictures off the page are forgotten when the next one starts to move.
  document.body.replaceChildren();
  for (const name of ["fourth", "fifth"]) show(name, "gif");
  expect(held).toEqual(["first"]);
  document.body.replaceChildren();
});
