// The first bytes of a picture's file tell how large it is, so that nobody has to load all of it for that.

export interface ImageDimensions {
  readonly width: number;
  readonly height: number;
  readonly type: "png" | "jpeg" | "gif" | "webp" | "avif" | "bmp";
}

/** A camera writes so much about itself before the size. */
const mostBytes = 200_000;

/** How large the picture is whose file is being read, such as "800 x 480". */
export async function describeImage(content: AsyncIterable<Uint8Array>): Promise<string | undefined> {
  const size = await sniffBeginning(content, sniffImageSize);
  return size && `${size.width} x ${size.height}`;
}

/** What the beginning of a file tells. Reads no more of it than that takes. */
export async function sniffBeginning<Told>(
  content: AsyncIterable<Uint8Array>,
  sniff: (bytes: Uint8Array) => Told | undefined,
): Promise<Told | undefined> {
  let head = new Uint8Array();
  for await (const bytes of content) {
    const longer = new Uint8Array(head.length + bytes.length);
    longer.set(head);
    longer.set(bytes, head.length);
    head = longer;
    const told = sniff(head);
    if (told !== undefined) return told;
    if (head.length > mostBytes) return undefined;
  }
  return undefined;
}

/** Tells whether the picture that begins with these bytes may have several frames; nothing when they don't tell it. */
export function sniffMotion(bytes: Uint8Array): boolean | undefined {
  if (bytes.length < 30) return undefined;
  const head = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  if (isPng(head)) {
    const chunk = pngChunk(head, "acTL", "IDAT");
    return chunk && chunk.type === "acTL";
  }
  if (textAt(head, 8) === "WEBP") return textAt(head, 12) === "VP8X" && (head.getUint8(20) & 2) !== 0;
  const isStill = head.getUint16(0) === 0xffd8 || textAt(head, 0, 2) === "BM" || textAt(head, 4) === "ftyp";
  return !isStill || movesAsAvif(head);
}

const isPng = (head: DataView) => textAt(head, 0, 4) === "\x89PNG";

/** The first chunk of one of these types. */
function pngChunk(head: DataView, ...types: readonly string[]): Box | undefined {
  for (let start = 16; start <= head.byteLength;) {
    const type = textAt(head, start - 4);
    const end = start + head.getUint32(start - 8);
    if (types.includes(type)) return { type, start, end };
    start = end + 12;
  }
  return undefined;
}

/**
 * What a PNG tells of its colours, packed; null where it tells nothing of them, and nothing when these bytes end before.
 * Other pictures don't pack it.
 */
export function sniffPackedProfile(bytes: Uint8Array): Uint8Array | null | undefined {
  const head = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  if (bytes.length < 4 || !isPng(head)) return null;
  const chunk = pngChunk(head, "iCCP", "IDAT");
  if (chunk?.type !== "iCCP") return chunk && null;
  const profile = bytes.subarray(chunk.start, chunk.end);
  return profile.subarray(profile.indexOf(0) + 2); // behind its name, and the way it is packed
}

/** The size of the picture that begins with these bytes; nothing when they don't tell it. */
export function sniffImageSize(bytes: Uint8Array): ImageDimensions | undefined {
  const head = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  for (const sniff of [
    sniffPngSize,
    sniffJpegSize,
    sniffGifFrame,
    sniffGifSize,
    sniffWebpSize,
    sniffAvifSize,
    sniffBmpSize,
  ]) {
    try {
      const size = sniff(head);
      if (size) return size;
    } catch (error) {
      // The bytes end before the size does.
      if (!(error instanceof RangeError)) throw error;
    }
  }
  return undefined;
}

function sniffPngSize(head: DataView): ImageDimensions | undefined {
  if (textAt(head, 0, 8) !== "\x89PNG\r\n\x1a\n") return undefined;
  const start = textAt(head, 12) === "CgBI" ? 32 : 16; // a kind of PNG that only some phones know
  return { width: head.getUint32(start), height: head.getUint32(start + 4), type: "png" };
}

function sniffJpegSize(head: DataView): ImageDimensions | undefined {
  for (const { marker, start } of jpegSegments(head)) {
    if (isFrame(marker)) {
      return { width: head.getUint16(start + 3), height: head.getUint16(start + 1), type: "jpeg" };
    }
  }
  return undefined;
}

/** Tells whether a photograph comes into focus while it loads, or one colour after the other. */
export function comesInScans(bytes: Uint8Array): boolean {
  const head = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  let colors = 0;
  for (const { marker, start } of jpegSegments(head)) {
    if (isFrame(marker)) {
      if ((marker & 3) === 2) return true;
      colors = head.getUint8(start + 5);
    }
    if (marker === 0xda) return head.getUint8(start) < colors;
  }
  return false;
}

const isFrame = (marker: number) => marker >= 0xc0 && marker <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(marker);

/** The segments of a JPEG, as far as the bytes go. Decoders pass over whatever stands between them. */
function* jpegSegments(head: DataView): Generator<{ readonly marker: number; readonly start: number }> {
  if (head.byteLength < 3 || textAt(head, 0, 3) !== "\xff\xd8\xff") return;
  for (let offset = 2; offset + 4 <= head.byteLength;) {
    const marker = head.getUint8(offset + 1);
    if (head.getUint8(offset) !== 0xff || marker < 0xc0 || marker === 0xff) offset += 1;
    else if (marker >= 0xd0 && marker <= 0xd7) offset += 2;
    else {
      yield { marker, start: offset + 4 };
      offset += 2 + head.getUint16(offset + 2);
    }
  }
}

function sniffGifSize(head: DataView): ImageDimensions | undefined {
  if (!/^GIF8[79]a$/.test(textAt(head, 0, 6))) return undefined;
  return { width: head.getUint16(6, true), height: head.getUint16(8, true), type: "gif" };
}

/** Browsers make the picture as large as its first frame needs it, whatever the file says before. */
function sniffGifFrame(head: DataView): ImageDimensions | undefined {
  const size = sniffGifSize(head);
  if (!size) return undefined;
  const colors = head.getUint8(10);
  let offset = 13 + (colors & 0x80 ? 3 << ((colors & 7) + 1) : 0);
  while (head.getUint8(offset) === 0x21) {
    offset += 2;
    while (head.getUint8(offset) > 0) offset += 1 + head.getUint8(offset);
    offset += 1;
  }
  if (head.getUint8(offset) !== 0x2c) return undefined;
  const [left, top, width, height] = [1, 3, 5, 7].map((place) => head.getUint16(offset + place, true));
  return {
    width: Math.max(size.width, left! + width!),
    height: Math.max(size.height, top! + height!),
    type: "gif",
  };
}

function sniffWebpSize(head: DataView): ImageDimensions | undefined {
  if (textAt(head, 0) !== "RIFF" || textAt(head, 8) !== "WEBP") return undefined;
  const low14 = 0x3fff;
  const type = "webp";
  switch (textAt(head, 12)) {
    case "VP8 ":
      return { width: head.getUint16(26, true) & low14, height: head.getUint16(28, true) & low14, type };
    case "VP8L": {
      const sizes = head.getUint32(21, true);
      return { width: (sizes & low14) + 1, height: ((sizes >>> 14) & low14) + 1, type };
    }
    case "VP8X":
      return { width: uint24(head, 24) + 1, height: uint24(head, 27) + 1, type };
    default:
      return undefined;
  }
}

function sniffBmpSize(head: DataView): ImageDimensions | undefined {
  if (textAt(head, 0, 2) !== "BM") return undefined;
  if (head.getUint32(14, true) === 12) {
    return { width: head.getUint16(18, true), height: head.getUint16(20, true), type: "bmp" };
  }
  // Below nothing it begins with its highest line.
  return { width: head.getInt32(18, true), height: Math.abs(head.getInt32(22, true)), type: "bmp" };
}

const uint24 = (head: DataView, offset: number) =>
  head.getUint16(offset, true) + head.getUint8(offset + 2) * 0x10000;

/** A file may hold the picture in several sizes, of which the largest counts. */
function sniffAvifSize(head: DataView): ImageDimensions | undefined {
  const file = [...boxesIn(head, 0, head.byteLength)];
  const [first] = file;
  if (first?.type !== "ftyp" || !brandsOf(head, first).some((brand) => /^avi[fso]$/.test(brand))) {
    return undefined;
  }
  const within = (boxes: readonly Box[], type: string, skipped = 0) =>
    boxes
      .filter((box) => box.type === type)
      .flatMap(({ start, end }) => [...boxesIn(head, start + skipped, end)]);
  const sizes = movesAsAvif(head)
    ? within(within(file, "moov"), "trak")
        .filter(({ type, start, end }) => type === "tkhd" && end - start >= 8)
        .map(({ end }) => ({ width: head.getUint16(end - 8), height: head.getUint16(end - 4) }))
    : within(within(within(file, "meta", 4), "iprp"), "ipco")
        .filter(({ type, start, end }) => type === "ispe" && end - start >= 12)
        .map(({ start }) => ({ width: head.getUint32(start + 4), height: head.getUint32(start + 8) }));
  const [largest] = sizes.toSorted((a, b) => b.width * b.height - a.width * a.height);
  return largest && { ...largest, type: "avif" };
}

/** Browsers draw the frames of such a file, whatever it says about a picture beside them. */
const movesAsAvif = (head: DataView) => textAt(head, 4, 8) === "ftypavis";

/** A piece of a file that tells its own length. */
interface Box {
  readonly type: string;
  /** Of what it holds. */
  readonly start: number;
  readonly end: number;
}

function* boxesIn(head: DataView, from: number, to: number): Generator<Box> {
  for (let offset = from; offset + 8 <= to;) {
    const end = offset + head.getUint32(offset);
    if (end < offset + 8 || end > to) return;
    yield { type: textAt(head, offset + 4), start: offset + 8, end };
    offset = end;
  }
}

/** What the file is, and what it is compatible with. Between them stands a version. */
function brandsOf(head: DataView, { start, end }: Box): readonly string[] {
  const brands: string[] = [];
  for (let offset = start; offset + 4 <= end; offset += 4) {
    if (offset !== start + 4) brands.push(textAt(head, offset));
  }
  return brands;
}

/** The bytes from an offset on, with one character for each. */
function textAt(head: DataView, offset: number, length = 4): string {
  return String.fromCharCode(...Array.from({ length }, (_, index) => head.getUint8(offset + index)));
}
