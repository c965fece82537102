/*
 * Builds the first bytes of small pictures by hand and compares the width, height and type read
 * from them, or expects nothing where the format is unknown or the bytes end too early.
 */
import { expect, test } from "vitest";
import { sniffImageSize } from "./image-size";

/** Bytes from texts, one a character, and numbers. */
const bytes = (...parts: readonly (string | number)[]) =>
  Uint8Array.from(
    parts.flatMap((part) =>
      typeof part === "string" ? Array.from(part, (each) => each.charCodeAt(0)) : part,
    ),
  );
/**
 * The highest byte comes first: 800 becomes 0, 0, 3, 32.
 */
const uint32 = (value: number) =>
  String.fromCharCode(...[24, 16, 8, 0].map((shift) => (value >>> shift) & 0xff));
/**
 * The length counts its own four bytes and the four of the type, so twelve bytes of content give
 * 20.
 */
const box = (type: string, content: string) => uint32(8 + content.length) + type + content;
const zeros = (count: number) => "\0".repeat(count);

const ispe = (width: number, height: number) => box("ispe", zeros(4) + uint32(width) + uint32(height));
/**
 * The four zeros at the start of "meta" are skipped by the reader before it looks for inner boxes.
 */
const avif = (brands: string, ...sizes: readonly string[]) =>
  bytes(box("ftyp", brands) + box("meta", zeros(4) + box("iprp", box("ipco", sizes.join("")))));
const webp = (type: string, content: string) => bytes(`RIFF${zeros(4)}WEBP${type}${zeros(4)}${content}`);

// The lossless WebP packs both sizes less one into 14 bits each: 0x18c063 holds 99 and 99, hence
// 100 by 100. The BMP's height is stored as -480. Of two AVIF sizes with equal areas the first
// wins, since sorting keeps their order.
test.each([
  ["a PNG", bytes(`\x89PNG\r\n\x1a\n${zeros(4)}IHDR${uint32(800)}${uint32(480)}`), [800, 480, "png"]],
  [
    "a JPEG after other segments",
    bytes("\xff\xd8\xff\xe0\0\x04ab\xff\xc2\0\x11\x08\x01\xe0\x03\x20"),
    [800, 480, "jpeg"],
  ],
  ["a BMP", bytes(`BM${zeros(16)}\x20\x03\0\0\x20\xfe\xff\xff`), [800, 480, "bmp"]],
  ["a GIF", bytes("GIF89a\x20\x03\xe0\x01"), [800, 480, "gif"]],
  ["a lossy WebP", webp("VP8 ", `${zeros(6)}\x64\xc0\x32\x00`), [100, 50, "webp"]],
  ["a lossy WebP that is cut off", webp("VP8 ", `${zeros(6)}\x64\xc0\x32`), undefined],
  ["a lossless WebP", webp("VP8L", "/\x63\xc0\x18\0"), [100, 100, "webp"]],
  ["an extended WebP", webp("VP8X", `${zeros(4)}\x1f\x03\0\xdf\x01\0`), [800, 480, "webp"]],
  ["an AVIF", avif(`avif${zeros(4)}mif1`, ispe(640, 480), ispe(1280, 960)), [1280, 960, "avif"]],
  ["an AVIF of equal sizes", avif(`mif1${zeros(4)}avis`, ispe(640, 480), ispe(480, 640)), [640, 480, "avif"]],
  ["a HEIC", avif(`heic${zeros(4)}mif1`, ispe(640, 480)), undefined],
  ["a text", bytes("Hello, world. This is not a picture."), undefined],
  ["nothing", bytes(), undefined],
])("%s tells its size", (_, content, expected) => {
  const size = sniffImageSize(content);
  // Leaves out isProgressive, which only the JPEG carries, and passes undefined through as it is.
  expect(size && [size.width, size.height, size.type]).toEqual(expected);
});
