/** As long as so many Latin letters a line takes a field to draw. */
const lineWeight = 15;
/** And a letter that changes with its neighbours, or a sign that turns the order of letters round. */
const slowWeight = 5;
const slowLetters =
  /[\u202A-\u202E\u2066-\u2069]|[^\p{Script=Common}\p{Script=Inherited}\p{Script=Latin}\p{Script=Greek}\p{Script=Cyrillic}\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Hangul}]/gu;

/** More than anybody writes at a time. Fields draw the whole of their text, and the page waits for them. */
export const mostOffered = 100_000;

/** How long a field takes for a text, told in Latin letters. */
export function fieldWeight(text: string): number {
  if (text.length > mostOffered) return Infinity;
  const slow = text.match(slowLetters)?.length ?? 0;
  return text.length + lineWeight * text.split("\n").length + slowWeight * slow;
}

/** Takes texts that strangers offer one to say, one after the other: of what is beyond all measure the beginning. */
export function offeredTexts(): (text: string) => string {
  let room = mostOffered;
  return (text) => {
    const weight = fieldWeight(text);
    const taken = weight <= room ? text : `${text.slice(0, room / (1 + lineWeight))}…`;
    room = Math.max(0, room - weight);
    return taken;
  };
}

export const offeredText = (text: string): string => offeredTexts()(text);
