import { ByteReader } from "./byte-reader";
import { checksumOf } from "./checksum";
import { type DatabaseEntry, readTableEntry } from "./database-entry";
import { unpackSnappy } from "./snappy";

const footerSize = 48;
const signature = 0xdb4775248b80fb57n;

/** All entries of a table. It has blocks of them, and one that tells where these lie. */
export function readTable(table: Buffer): readonly DatabaseEntry[] {
  const footer = new ByteReader(table.subarray(-footerSize));
  if (table.length < footerSize || table.readBigUInt64LE(table.length - 8) !== signature) {
    throw new Error("This is no table");
  }
  readPlace(footer); // of facts that only help to find a key
  return readBlock(table, readPlace(footer)).flatMap(([, place]) =>
    readBlock(table, readPlace(new ByteReader(place))).map(([key, value]) => readTableEntry(key, value)),
  );
}

interface Place {
  readonly offset: number;
  readonly size: number;
}

function readPlace(reader: ByteReader): Place {
  return { offset: reader.number(), size: reader.number() };
}

function readBlock(
  table: Buffer,
  { offset, size }: Place,
): readonly (readonly [key: Buffer, value: Buffer])[] {
  const end = offset + size;
  if (checksumOf(table.subarray(offset, end + 1)) !== table.readUInt32LE(end + 1)) {
    throw new Error("The table is damaged");
  }
  const packing = table.readUInt8(end);
  if (packing > 1) throw new Error(`The table is packed in the unknown way ${packing}`);
  const content = table.subarray(offset, end);
  const block = packing === 1 ? unpackSnappy(content) : content;
  // The end lists the keys that are written as a whole. The others leave out with what they begin like the one before.
  const listed = block.readUInt32LE(block.length - 4);
  const reader = new ByteReader(block.subarray(0, block.length - 4 * (listed + 1)));
  const entries: (readonly [Buffer, Buffer])[] = [];
  let key = Buffer.alloc(0);
  while (!reader.isAtEnd) {
    const [shared, added, length] = [reader.number(), reader.number(), reader.number()];
    key = Buffer.concat([key.subarray(0, shared), reader.take(added)]);
    entries.push([key, reader.take(length)]);
  }
  return entries;
}
