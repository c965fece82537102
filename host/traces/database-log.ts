import { checksumOf } from "./checksum";

const blockSize = 32 * 1024;
const headerSize = 7;

/** A record lies in the log as a whole, or in pieces when it doesn't fit into a block. */
const pieces = { whole: 1, first: 2, middle: 3, last: 4 } as const;

/** The records of a log, except one that was still being written when the program was killed. */
export function readLog(bytes: Buffer): readonly Buffer[] {
  const records: Buffer[] = [];
  let begun: Buffer[] = [];
  let at = 0;
  while (at + headerSize <= bytes.length) {
    const left = blockSize - (at % blockSize);
    const [length, kind] = [bytes.readUInt16LE(at + 4), bytes.readUInt8(at + 6)];
    // The rest of a block is empty where no header fits, and where room was made for more.
    if (left < headerSize || (kind === 0 && length === 0)) {
      at += left;
      continue;
    }
    const end = at + headerSize + length;
    if (end > bytes.length) break;
    const content = bytes.subarray(at + headerSize, end);
    if (checksumOf(bytes.subarray(at + 6, end)) !== bytes.readUInt32LE(at))
      throw new Error("The log is damaged");
    if (kind === pieces.whole || kind === pieces.first) begun = [];
    else if (begun.length === 0) throw new Error("The log is damaged");
    begun.push(content);
    if (kind === pieces.whole || kind === pieces.last) {
      records.push(Buffer.concat(begun));
      begun = [];
    }
    at = end;
  }
  return records;
}

export function writeLog(records: Iterable<Buffer>): Buffer {
  const parts: Buffer[] = [];
  let left = blockSize;
  for (const record of records) {
    let at = 0;
    let isFirst = true;
    do {
      if (left < headerSize) {
        parts.push(Buffer.alloc(left));
        left = blockSize;
      }
      const content = record.subarray(at, at + left - headerSize);
      at += content.length;
      const isLast = at === record.length;
      const kind = isFirst ? (isLast ? pieces.whole : pieces.first) : isLast ? pieces.last : pieces.middle;
      const header = Buffer.alloc(headerSize);
      header.writeUInt16LE(content.length, 4);
      header.writeUInt8(kind, 6);
      header.writeUInt32LE(checksumOf(header.subarray(6), content), 0);
      parts.push(header, content);
      left -= headerSize + content.length;
      isFirst = false;
    } while (at < record.length);
  }
  return Buffer.concat(parts);
}
