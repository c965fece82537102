const last = Int32Array.from({ length: 256 }, (_, byte) => {
  let remainder = byte;
  for (let bit = 0; bit < 8; bit++) remainder = (remainder >>> 1) ^ (remainder & 1 ? 0x82f63b78 : 0);
  return remainder;
});
/** What is left of a byte once another one, or two or three, have followed. */
const afterOne = last.map(followed);
const afterTwo = afterOne.map(followed);
const afterThree = afterTwo.map(followed);

function followed(remainder: number): number {
  return last[remainder & 255]! ^ (remainder >>> 8);
}

/** CRC-32C, disguised as LevelDB stores it: a checksum over bytes that hold their own checksum would say little. */
export function checksumOf(...parts: readonly Uint8Array[]): number {
  let remainder = -1;
  for (const part of parts) {
    let at = 0;
    // Four at a time takes a third of the time, and databases can be large.
    for (; at + 4 <= part.length; at += 4) {
      remainder ^= part[at]! | (part[at + 1]! << 8) | (part[at + 2]! << 16) | (part[at + 3]! << 24);
      remainder =
        afterThree[remainder & 255]! ^
        afterTwo[(remainder >>> 8) & 255]! ^
        afterOne[(remainder >>> 16) & 255]! ^
        last[remainder >>> 24]!;
    }
    for (; at < part.length; at++) remainder = followed(remainder ^ part[at]!);
  }
  const checksum = ~remainder;
  return (((checksum >>> 15) | (checksum << 17)) + 0xa282ead8) >>> 0;
}
