/*
 * Builds small files and data addresses by hand and checks what the page decides from their first
 * bytes: whether a fetched picture may be drawn, and whether an address must be read before it is
 * shown.
 */
import { expect, test } from "vitest";
import { encodeBase64 } from "#/base/base64";
import { isQuicklyDrawn, mayBeVast } from "./vast-pictures";

/** The beginning of a PNG of this size. */
const png = (width: number, height: number) => {
  const head = new DataView(new ArrayBuffer(45));
  [0x89504e47, 0x0d0a1a0a, 13, 0x49484452, width, height].forEach((value, index) =>
    head.setUint32(4 * index, value),
  );
  // The header chunk ends with its checksum at byte 32 and the next chunk's length fills 33 to 36,
  // so the name IDAT belongs at 37.
  head.setUint32(37, 0x49444154);
  return new Blob([head], { type: "image/png" });
};

// 8000 × 6000 makes 48 million points, below the limit of 62 million; 15,000 × 15,000 makes 225
// million.
test.each([
  ["a photograph", png(8000, 6000), true],
  ["a small file of hundreds of millions of points", png(15_000, 15_000), false],
  ["a drawing", new Blob(["<svg/>"], { type: "image/svg+xml; charset=utf-8" }), false],
])("the page draws %s only if that is quick", async (_, file, isQuick) => {
  expect(await isQuicklyDrawn(file)).toBe(isQuick);
});

/** The beginning of a PNG whose colours may unfold to megabytes. */
const packedColors = `\x89PNG\r\n\x1a\n\0\0\0\x0dIHDR${"\0".repeat(17)}\0\0\0\x04iCCPa\0\0x`;

// 2500 × 2499 stays under the 12 million of `mostUnfolded`, 6000 × 5999 does not. Functions
// without a parameter ignore the PNG, so the side means nothing in their rows.
test.each([
  ["a photograph", (base64: string) => base64, 2500, false],
  ["a vast one", (base64: string) => base64, 6000, true],
  ["a vast one in lines", (base64: string) => `%0A${base64}`, 6000, true],
  ["a vast one in encoded signs", encodeURIComponent, 6000, true],
  ["an AVIF that tells its size further on", () => btoa(`\0\0\x08\0ftyp${"\0".repeat(900)}`), 5000, true],
  ["a photograph that does", () => `/9j/${"A".repeat(1000)}`, 5000, true],
  ["one of a kind that we don't know", () => btoa("\0\0\0\x0cJXL "), 1, true],
  ["what packs its colours", () => btoa(packedColors), 1, true],
  ["what is no base64", () => "__tea__", 6000, true],
])("the page reads %s before it shows it, or not", async (_, write, side, isRead) => {
  const base64 = encodeBase64(await png(side, side - 1).bytes());
  expect(mayBeVast(`data:image/png;base64,${write(base64)}`)).toBe(isRead);
});
