/** Reads a text as Excel writes it: in UTF-16 with a mark, in UTF-8, or, in China, in GB18030. */
export function decodeText(bytes: Uint8Array): string {
  const mark = (bytes[0]! << 8) | bytes[1]!;
  if (mark === 0xfffe) return new TextDecoder("utf-16le").decode(bytes);
  if (mark === 0xfeff) return new TextDecoder("utf-16be").decode(bytes);
  const text = new TextDecoder().decode(bytes);
  const foreign = text.replaceAll(/[\0-\x7F]+/g, "");
  // A single one may come from a character that was cut in two.
  const isWrong = foreign.replaceAll("\uFFFD", "").length < foreign.length / 2;
  return isWrong ? new TextDecoder("gb18030").decode(bytes) : text;
}
