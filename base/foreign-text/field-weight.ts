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
/** Marks on one letter: each is placed by all below it. */
const piles = /(?<!\p{M})\p{M}{100,}/gu;
/** No letter takes longer. */
export const heaviestLetter = 40;

/** Signs that ask for a letter in another form, or join it with the next. A font is looked for each time. */
const variants = /\u200D|[\u{E0100}-\u{E01EF}]/gu;

/** How much longer than in Latin a field takes for a text, told in Latin letters. */
export function slownessOf(text: string): number {
  let weight = 0;
  for (const [word] of text.matchAll(slowWords)) {
    weight +=
      word.length > longestWord ? 27 * word.length : 3 * word.length + (commonWord.test(word) ? 15 : 70);
  }
  for (const [pile] of text.matchAll(piles)) weight += pile.length ** 2 / 1000;
  return weight + heaviestLetter * (text.match(variants)?.length ?? 0);
}

/** How long a page takes to draw a text, told in Latin letters. */
export const drawingWeight = (text: string): number => text.length + slownessOf(text);

/** More than anybody writes at a time. Fields draw the whole of their text, and the page waits for them. */
export const mostInField = 100_000;

/** How long a field takes for a text, told in Latin letters. */
export function fieldWeight(text: string): number {
  if (text.length > mostInField) return Infinity;
  return drawingWeight(text) + lineWeight * text.split("\n").length;
}

/** Tells whether a field would hold the page up with a text. An editor draws only what is in sight. */
export const needsEditor = (text: string): boolean => fieldWeight(text) > mostInField;
