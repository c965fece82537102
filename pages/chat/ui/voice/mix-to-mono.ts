/** The mean of all channels; nothing when there are none. */
export function mixToMono(channels: readonly Float32Array[]): Float32Array<ArrayBuffer> | undefined {
  const [first] = channels;
  if (!first) return undefined;
  return Float32Array.from(
    first,
    (_, index) => channels.reduce((sum, channel) => sum + (channel[index] ?? 0), 0) / channels.length,
  );
}
