/** As long as so many Latin letters a line takes a field to draw. */
const lineWeight = 15;

/**
 * Words in scripts whose letters change with their neighbours or may have no font, and signs that turn the order of letters
 * round.
 */
const slowWords =
  /[^\p{Script=Common}\p{Script=Inherited}\p{Script=Latin}\p{Script=Greek}\p{Script=Cyrillic}\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Hangul}]+|[\u202A-\u202E\u2066-\u2069]/gu;
const commonWord =
  /^[\p{Script=Arabic}\p{Script=Hebrew}\p{Script=Devanagari}\p{Script=Bengali}\p{Script=Tamil}\p{Script=Thai}]/u;
/** One without end is laid out again with each line. */
const longestWord = 100;
/** No letter takes longer. */
const heaviest = 40;

/** How much longer than in Latin a field takes for a text, told in Latin letters. */
export function slownessOf(text: string): number {
  let weight = 0;
  for (const [word] of text.matchAll(slowWords)) {
    weight +=
      word.length > longestWord ? 27 * word.length : 3 * word.length + (commonWord.test(word) ? 15 : 70);
  }
  return weight;
}

/** More than anybody writes at a time. Fields draw the whole of their text, and the page waits for them. */
export const mostOffered = 100_000;

/** How long a field takes for a text, told in Latin letters. */
export function fieldWeight(text: string): number {
  if (text.length > mostOffered) return Infinity;
  return text.length + lineWeight * text.split("\n").length + slownessOf(text);
}

/** Takes texts that strangers offer one to say, one after the other: of what is beyond all measure the beginning. */
export function offeredTexts(): (text: string) => string {
  let room = mostOffered;
  return (text) => {
    const weight = fieldWeight(text);
    const taken = weight <= room ? text : `${text.slice(0, room / heaviest)}…`;
    room = Math.max(0, room - weight);
    return taken;
  };
}

export const offeredText = (text: string): string => offeredTexts()(text);
