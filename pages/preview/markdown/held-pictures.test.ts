import { expect, test } from "vitest";
import { HeldPictures } from "./held-pictures";

const picture = (letters: number) => `data:image/png;base64,${"iVBOR/+=".repeat(letters / 8)}`;

test("pictures of any length are taken out of a text, and put back", () => {
  const pictures = new HeldPictures();
  const text = `One ![](${picture(16_000_000)}), a sign ![](${picture(8)}) and ![](${picture(800)}) another`;
  const words = pictures.takeOut(text, false);
  expect(words).toMatch(/^One .{60,120} a sign .{60,200} another$/);
  expect(pictures.putBack(words) === text).toBe(true);
  expect(pictures.takeOut(`One ![](${picture(800)}`, true)).toBe("One ![](data:image/png;base64,");
});
