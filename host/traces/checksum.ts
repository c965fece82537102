const table = Int32Array.from({ length: 256 }, (_, byte) => {
  let remainder = byte;
  for (let bit = 0; bit < 8; bit++) remainder = (remainder >>> 1) ^ (remainder & 1 ? 0x82f63b78 : 0);
  return remainder;
});

/** CRC-32C, disguised as LevelDB stores it: a checksum over bytes that hold their own checksum would say little. */
export function checksumOf(...parts: readonly Uint8Array[]): number {
  let remainder = -1;
  for (const part of parts) {
    for (const byte of part) remainder = table[(remainder ^ byte) & 255]! ^ (remainder >>> 8);
  }
  const checksum = ~remainder;
  return (((checksum >>> 15) | (checksum << 17)) + 0xa282ead8) >>> 0;
}
