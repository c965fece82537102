interface TextChange {
  readonly from: number;
  readonly to: number;
  readonly insert: string;
}

/** The one piece in which a text differs from another; nothing for the same text. */
export function textChange(former: string, text: string): TextChange | undefined {
  if (text === former) return undefined;
  let from = 0;
  while (from < text.length && text[from] === former[from]) from++;
  let [to, end] = [former.length, text.length];
  while (to > from && end > from && former[to - 1] === text[end - 1]) [to, end] = [to - 1, end - 1];
  return { from, to, insert: text.slice(from, end) };
}
