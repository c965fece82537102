import { ByteReader, textBytes } from "./byte-reader";

/** What a database was told of a key. Of several entries the one with the highest number counts. */
export interface DatabaseEntry {
  readonly key: Buffer;
  readonly number: number;
  /** None when the key was deleted. */
  readonly value: Buffer | undefined;
}

const deleted = 0;
const stored = 1;

/** The entries that a record of the log holds: they were made together. */
export function readEntries(record: Buffer): readonly DatabaseEntry[] {
  const reader = new ByteReader(record);
  const first = Number(reader.take(8).readBigUInt64LE());
  const count = reader.take(4).readUInt32LE();
  return Array.from({ length: count }, (_, index) => {
    const kind = reader.byte();
    if (kind !== deleted && kind !== stored)
      throw new Error(`The log has entries of the unknown kind ${kind}`);
    const key = reader.text();
    return { key, number: first + index, value: kind === stored ? reader.text() : undefined };
  });
}

/** A record with one entry. */
export function writeEntry(key: Buffer, number: number, value: Buffer): Buffer {
  const header = Buffer.alloc(13);
  header.writeBigUInt64LE(BigInt(number));
  header.writeUInt32LE(1, 8);
  header.writeUInt8(stored, 12);
  return Buffer.concat([header, textBytes(key), textBytes(value)]);
}

/** In tables an entry's number and kind stand behind its key. */
export function readTableEntry(longKey: Buffer, value: Buffer): DatabaseEntry {
  const end = longKey.length - 8;
  const isStored = longKey.readUInt8(end) === stored;
  const number = Number(longKey.readBigUInt64LE(end) >> 8n);
  return { key: longKey.subarray(0, end), number, value: isStored ? value : undefined };
}
