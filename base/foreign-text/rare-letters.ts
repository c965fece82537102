/** Scripts in which people write today, for which systems bring fonts along. */
const livingScripts = [
  ...["Common", "Inherited", "Latin", "Greek", "Cyrillic", "Armenian", "Georgian", "Hebrew", "Arabic"],
  ...["Han", "Hiragana", "Katakana", "Hangul", "Bopomofo", "Yi", "Mongolian", "Tibetan"],
  ...["Devanagari", "Bengali", "Gurmukhi", "Gujarati", "Oriya", "Tamil", "Telugu", "Kannada", "Malayalam"],
  ...["Sinhala", "Thai", "Lao", "Myanmar", "Khmer", "Ethiopic", "Cherokee", "Canadian_Aboriginal"],
];

/** Runs of letters for which a machine may have no font. */
const rareRuns = new RegExp(`[^${livingScripts.map((name) => `\\p{Script=${name}}`).join("")}]+`, "gu");

/** Letters of one script lie no further from each other. */
const widestScript = 0x80;

/** No text that anybody could read has so many in so few lines. */
const mostRuns = 200;

/**
 * Where such runs begin that are in another script than the one before: for each of them a browser looks through all its fonts,
 * which takes a tenth of a millisecond. A text in one script takes no longer than others.
 */
function* changesOfScript(text: string): Generator<number> {
  let former = 0;
  for (const { 0: run, index } of text.matchAll(rareRuns)) {
    const code = run.codePointAt(0)!;
    if (Math.abs(code - former) > widestScript) yield index;
    former = code;
  }
}

export function countRareRuns(text: string): number {
  let count = 0;
  for (const _ of changesOfScript(text)) count++;
  return count;
}

/** Puts a sign for "unknown" in the place of such letters. */
export function hideRareLetters(text: string): string {
  return text.replace(rareRuns, "\uFFFD");
}

/** Hides them where nobody could read them anyway. */
export function withoutRareLetters(text: string): string {
  return countRareRuns(text) > mostRuns ? hideRareLetters(text) : text;
}

/** The beginning of a text, with so many such runs at most. */
export function withFewRareLetters(text: string, most: number): string {
  let runs = 0;
  for (const index of changesOfScript(text)) if (++runs > most) return text.slice(0, index);
  return text;
}
