// The first bytes of a picture's file tell how large it is, so that nobody has to load all of it for that.

export interface ImageDimensions {
  readonly width: number;
  readonly height: number;
  readonly type: "png" | "jpeg" | "gif" | "webp" | "avif" | "bmp";
  /** A photograph that comes into focus while it loads. */
  readonly isProgressive?: boolean;
}

/** A camera writes so much about itself before the size. */
const mostBytes = 200_000;

/** How large the picture is whose file is being read, such as "800 x 480". Reads no more of it than that takes. */
export async function describeImage(content: AsyncIterable<Uint8Array>): Promise<string | undefined> {
  let head = new Uint8Array();
  for await (const bytes of content) {
    const longer = new Uint8Array(head.length + bytes.length);
    longer.set(head);
    longer.set(bytes, head.length);
    head = longer;
    const size = sniffImageSize(head);
    if (size) return `${size.width} x ${size.height}`;
    if (head.length > mostBytes) return undefined;
  }
  return undefined;
}

/** The size of the picture that begins with these bytes; nothing when they don't tell it. */
export function sniffImageSize(bytes: Uint8Array): ImageDimensions | undefined {
  const head = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  for (const sniff of [
    sniffPngSize,
    sniffJpegSize,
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
  if (textAt(head, 0, 3) !== "\xff\xd8\xff") return undefined;
  let offset = 2;
  for (;;) {
    const marker = head.getUint16(offset);
    if (marker >= 0xffc0 && marker <= 0xffc3) {
      return {
        width: head.getUint16(offset + 7),
        height: head.getUint16(offset + 5),
        type: "jpeg",
        isProgressive: marker === 0xffc2,
      };
    }
    offset += 2 + head.getUint16(offset + 2);
  }
}

function sniffGifSize(head: DataView): ImageDimensions | undefined {
  if (!/^GIF8[79]a$/.test(textAt(head, 0, 6))) return undefined;
  return { width: head.getUint16(6, true), height: head.getUint16(8, true), type: "gif" };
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
  // Below nothing it begins with its highest line.
  return { width: head.getInt32(18, true), height: Math.abs(head.getInt32(22, true)), type: "bmp" };
}

const uint24 = (head: DataView, offset: number) =>
  head.getUint16(offset, true) + head.getUint8(offset + 2) * 0x10000;

/** A file may hold the picture in several sizes, of which the largest counts. */
function sniffAvifSize(head: DataView): ImageDimensions | undefined {
  const [first] = boxesIn(head, 0, head.byteLength);
  if (first?.type !== "ftyp" || !brandsOf(head, first).some((brand) => /^avi[fso]$/.test(brand))) {
    return undefined;
  }
  const within = (boxes: readonly Box[], type: string, skipped = 0) =>
    boxes
      .filter((box) => box.type === type)
      .flatMap(({ start, end }) => [...boxesIn(head, start + skipped, end)]);
  const metadata = within([...boxesIn(head, 0, head.byteLength)], "meta", 4);
  const sizes = within(within(metadata, "iprp"), "ipco")
    .filter(({ type, start, end }) => type === "ispe" && end - start >= 12)
    .map(({ start }) => ({ width: head.getUint32(start + 4), height: head.getUint32(start + 8) }));
  const [largest] = sizes.toSorted((a, b) => b.width * b.height - a.width * a.height);
  return largest && { ...largest, type: "avif" };
}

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
