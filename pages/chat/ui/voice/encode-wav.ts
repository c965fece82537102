/**
 * Joins blocks of float samples into one WAV clip in memory: a header of 44 bytes, then the
 * samples as 16-bit integers. The header states sizes, so the samples are counted first.
 */
const headerSize = 44;
const bytesPerSample = 2;

/** A clip of one channel with 16 bits a sample. */
export function encodeWav(blocks: readonly Float32Array[], sampleRate: number): Blob {
  const count = blocks.reduce((sum, { length }) => sum + length, 0);
  const size = count * bytesPerSample;
  const header = new DataView(new ArrayBuffer(headerSize));
  new Uint8Array(header.buffer).set(new TextEncoder().encode("RIFF    WAVEfmt "));
  // Counts what follows this field: five samples give 36 + 10 = 46.
  header.setUint32(4, headerSize - 8 + size, true);
  header.setUint32(16, 16, true); // the size of the format's chunk
  header.setUint16(20, 1, true); // plain samples
  header.setUint16(22, 1, true); // one channel
  header.setUint32(24, sampleRate, true);
  header.setUint32(28, sampleRate * bytesPerSample, true);
  header.setUint16(32, bytesPerSample, true);
  header.setUint16(34, bytesPerSample * 8, true);
  // Big-endian, unlike the numbers, so that the letters stand in reading order.
  header.setUint32(36, 0x64617461); // "data"
  header.setUint32(40, size, true);

  const samples = new Int16Array(count);
  let index = 0;
  for (const block of blocks) {
    for (const sample of block) {
      const level = Math.min(Math.max(sample, -1), 1);
      samples[index++] = level * (level < 0 ? 32_768 : 32_767);
    }
  }
  return new Blob([header, samples], { type: "audio/wav" });
}
