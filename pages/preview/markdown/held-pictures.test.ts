/*
 * Checks that long base64 data leaves a text and comes back unchanged, and how often it may come
 * back. On one object takeOut must run before putBack, since the marks name places in the list
 * that it fills.
 */
import { expect, test } from "vitest";
import { HeldPictures } from "./held-pictures";

const picture = (letters: number) => `data:image/png;base64,${"iVBOR/+=".repeat(letters / 8)}`;

test("pictures of any length are taken out of a text, and put back", () => {
  const pictures = new HeldPictures();
  const text = `One ![](${picture(16_000_000)}), a sign ![](${picture(8)}) and ![](${picture(800)}) another`;
  const words = pictures.takeOut(text, false);
  expect(words).toMatch(/^One .{60,120} a sign .{60,200} another$/);
  expect(pictures.putBack(words, {}) === text).toBe(true);
  // This picture ends where the text does, so it may still grow: its letters are dropped, and no
  // mark stands for them.
  expect(pictures.takeOut(`One ![](${picture(800)}`, true)).toBe("One ![](data:image/png;base64,");
});

test("a text that names a picture thousands of times isn't as long as all of them", () => {
  const pictures = new HeldPictures();
  const written = "data:image/png;base64,-0-800iVBOR-"; // as if it stood for one
  const words = pictures.takeOut(`${picture(800_000)} ${written}`, false);
  const parts = Array.from({ length: 1000 }, () => ({}));
  const draw = () => parts.map((part) => pictures.putBack(words, part));
  const drawn = draw();
  // The first return is free, the second takes 800,000 of the 1,000,000 letters of room, and a
  // third would need more than is left.
  expect(drawn.filter((text) => text.length > 800_000)).toHaveLength(2);
  expect(drawn[0]).toBe(`${picture(800_000)} ${written}`);
  expect(draw()).toEqual(drawn);

  // What has grown is read anew at its end.
  const grown = new HeldPictures();
  const vast = picture(8_000_000);
  for (const isGrowing of [true, false]) {
    const whole = grown.putBack(grown.takeOut(`${vast} `, isGrowing), {});
    expect(whole === `${vast} `).toBe(true);
  }
});
