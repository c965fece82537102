/** What was selected in a text. */
export interface TextSelection {
  readonly start: number;
  readonly end: number;
  readonly value: string;
  /** The place of an agent's sample message in which it was. */
  readonly slot?: number | undefined;
}

/** Puts what was said where the cursor stood, or at the end of a text that has changed since. */
export function insertTranscriptAtSelection(
  text: string,
  transcript: string,
  { start, end, value }: TextSelection,
): string {
  const said = transcript.trim();
  if (!said) return text;
  if (!text.trim()) return said;
  const [before, after] = text === value ? [text.slice(0, start), text.slice(end)] : [text, ""];
  return joinWords(joinWords(before, said), after);
}

/** Words are parted by a space. Chinese needs none. */
function joinWords(before: string, after: string): string {
  const isParted = /^$|[\s\p{Script=Han}\u3000-\u303F\uFF00-\uFFEF]$/u.test(before);
  const isPartedAfter = /^$|^[\s\p{Script=Han}\u3000-\u303F\uFF00-\uFFEF]/u.test(after);
  return before + (isParted || isPartedAfter ? "" : " ") + after;
}
