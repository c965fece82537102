import { expect, test } from "vitest";
import { comesInScans, sniffImageSize, sniffMotion } from "./image-size";

/** Bytes from texts, one a character, and numbers. */
const bytes = (...parts: readonly (string | number)[]) =>
  Uint8Array.from(
    parts.flatMap((part) =>
      typeof part === "string" ? Array.from(part, (each) => each.charCodeAt(0)) : part,
    ),
  );
const uint32 = (value: number) =>
  String.fromCharCode(...[24, 16, 8, 0].map((shift) => (value >>> shift) & 0xff));
const box = (type: string, content: string) => uint32(8 + content.length) + type + content;
const zeros = (count: number) => "\0".repeat(count);

const ispe = (width: number, height: number) => box("ispe", zeros(4) + uint32(width) + uint32(height));
const avif = (brands: string, ...sizes: readonly string[]) =>
  bytes(box("ftyp", brands) + box("meta", zeros(4) + box("iprp", box("ipco", sizes.join("")))));
const webp = (type: string, content: string) => bytes(`RIFF${zeros(4)}WEBP${type}${zeros(4)}${content}`);

test.each([
  ["a PNG", bytes(`\x89PNG\r\n\x1a\n${zeros(4)}IHDR${uint32(800)}${uint32(480)}`), [800, 480, "png"]],
  [
    "a JPEG after other segments",
    bytes("\xff\xd8\xff\xe0\0\x04ab\xff\xc2\0\x11\x08\x01\xe0\x03\x20"),
    [800, 480, "jpeg"],
  ],
  [
    "a JPEG with other bytes between its segments",
    bytes("\xff\xd8\xff\xff\xe0\0\x04ab\x01\xff\0\xff\xc9\0\x11\x08\x01\xe0\x03\x20"),
    [800, 480, "jpeg"],
  ],
  ["a BMP", bytes(`BM${zeros(16)}\x20\x03\0\0\x20\xfe\xff\xff`), [800, 480, "bmp"]],
  [
    "a BMP of the oldest kind",
    bytes(`BM${zeros(12)}\x0c\0\0\0\x20\x03\xe0\x01\x01\0\x01\0`),
    [800, 480, "bmp"],
  ],
  ["a GIF", bytes("GIF89a\x20\x03\xe0\x01"), [800, 480, "gif"]],
  [
    "a GIF with a frame beyond its size",
    bytes(`GIF89a\x01\0\x01\0\x80\0\0${zeros(6)}!\xfe\x02,,\x01,\0,\x20\0\0\0\0\x03\xe0\x01`),
    [800, 480, "gif"],
  ],
  ["a lossy WebP", webp("VP8 ", `${zeros(6)}\x64\xc0\x32\x00`), [100, 50, "webp"]],
  ["a lossy WebP that is cut off", webp("VP8 ", `${zeros(6)}\x64\xc0\x32`), undefined],
  ["a lossless WebP", webp("VP8L", "/\x63\xc0\x18\0"), [100, 100, "webp"]],
  ["an extended WebP", webp("VP8X", `${zeros(4)}\x1f\x03\0\xdf\x01\0`), [800, 480, "webp"]],
  ["an AVIF", avif(`avif${zeros(4)}mif1`, ispe(640, 480), ispe(1280, 960)), [1280, 960, "avif"]],
  ["an AVIF of equal sizes", avif(`mif1${zeros(4)}avis`, ispe(640, 480), ispe(480, 640)), [640, 480, "avif"]],
  [
    "an AVIF that moves",
    bytes(
      box("ftyp", `avis${zeros(4)}avif`) + box("meta", zeros(4) + box("iprp", box("ipco", ispe(8, 8)))),
      box("moov", box("trak", box("tkhd", `${zeros(76)}\x03\x20\0\0\x01\xe0\0\0`))),
    ),
    [800, 480, "avif"],
  ],
  ["a HEIC", avif(`heic${zeros(4)}mif1`, ispe(640, 480)), undefined],
  ["a text", bytes("Hello, world. This is not a picture."), undefined],
  ["nothing", bytes(), undefined],
])("%s tells its size", (_, content, expected) => {
  const size = sniffImageSize(content);
  expect(size && [size.width, size.height, size.type]).toEqual(expected);
});

const frame = (marker: string) => `\xff${marker}\0\x11\x08\x01\xe0\x03\x20\x03${zeros(9)}`;

test.each([
  ["in one go", `${frame("\xc0")}\xff\xda\0\x0c\x03`, false],
  ["into focus", frame("\xc2"), true],
  ["one colour after the other", `${frame("\xc0")}\xff\xda\0\x08\x01`, true],
])("a photograph that comes %s is told from others", (_, segments, expected) => {
  expect(comesInScans(bytes(`\xff\xd8${segments}`))).toBe(expected);
});

const png = (...chunks: readonly (readonly [type: string, content: string])[]) =>
  bytes(
    `\x89PNG\r\n\x1a\n`,
    ...chunks.map(([type, content]) => uint32(content.length) + type + content + zeros(4)),
  );
const header = ["IHDR", zeros(13)] as const;

test.each([
  ["a PNG", png(header, ["tEXt", "acTL"], ["IDAT", ""]), false],
  ["a PNG that moves", png(header, ["tEXt", "IDAT"], ["acTL", zeros(8)]), true],
  ["a PNG that speaks of other things first", png(header, ["tEXt", "acTL"]), undefined],
  ["a WebP", webp("VP8X", `\x10${zeros(9)}`), false],
  ["a WebP that moves", webp("VP8X", `\x12${zeros(9)}`), true],
  ["an AVIF", avif(`avif${zeros(4)}avis`, ispe(640, 480)), false],
  ["an AVIF that moves", avif(`avis${zeros(4)}avif`, ispe(640, 480)), true],
  ["a photograph", bytes(`\xff\xd8${frame("\xc0")}${zeros(9)}`), false],
  ["a kind that we don't know", bytes(box("JXL ", zeros(30))), true],
])("%s tells whether it moves", (_, content, expected) => {
  expect(sniffMotion(content)).toBe(expected);
});
