import { expect, test } from "vitest";
import { isQuicklyDrawn, isVast } from "./vast-pictures";

/** The beginning of a PNG of this size. */
const png = (width: number, height: number) => {
  const head = new DataView(new ArrayBuffer(24));
  [0x89504e47, 0x0d0a1a0a, 13, 0x49484452, width, height].forEach((value, index) =>
    head.setUint32(4 * index, value),
  );
  return new Blob([head], { type: "image/png" });
};

test.each([
  ["a photograph", png(8000, 6000), true],
  ["a small file of hundreds of millions of points", png(15_000, 15_000), false],
  ["a drawing", new Blob(["<svg/>"], { type: "image/svg+xml; charset=utf-8" }), false],
])("the page draws %s only if that is quick", async (_, file, isQuick) => {
  expect(await isQuicklyDrawn(file)).toBe(isQuick);
});

test("an address that only looks like that of a picture is none", () => {
  expect(isVast("data:image/png;base64,__tea__")).toBe(false);
});
