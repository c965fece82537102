import { ByteReader } from "./byte-reader";

/** Unpacks what was packed with Snappy: pieces of text, and references to what came before. */
export function unpackSnappy(packed: Buffer): Buffer {
  const reader = new ByteReader(packed);
  const unpacked = Buffer.alloc(reader.number());
  let at = 0;
  while (!reader.isAtEnd) {
    const tag = reader.byte();
    const size = tag >> 2;
    if ((tag & 3) === 0) {
      const length = size < 60 ? size : reader.take(size - 59).readUIntLE(0, size - 59);
      at += reader.take(length + 1).copy(unpacked, at);
      continue;
    }
    const isShort = (tag & 3) === 1;
    const length = isShort ? (size & 7) + 4 : size + 1;
    const distanceBytes = (tag & 3) === 3 ? 4 : 2;
    const distance = isShort
      ? (size >> 3) * 256 + reader.byte()
      : reader.take(distanceBytes).readUIntLE(0, distanceBytes);
    if (distance === 0 || distance > at || at + length > unpacked.length) throw new Error("Wrongly packed");
    // What is copied may reach into the copy itself.
    for (const end = at + length; at < end; at++) unpacked[at] = unpacked[at - distance]!;
  }
  if (at !== unpacked.length) throw new Error("Wrongly packed");
  return unpacked;
}
