import { slownessOf } from "./offered-text";
import { withFewRareLetters } from "./rare-letters";

/** Signs that turn the order of letters round. */
const direction = /[\u061C\u200E\u200F\u202A-\u202E\u2066-\u2069]/g;

/** Nobody reads more of a name, and a line of a million letters takes a window long to draw. */
const longest = 1000;
/** A description in any script is lighter. Of names that mix them letter by letter, a list would take as long as a book. */
const mostSlowness = 10_000;
/** In a list of names from outside, these alone can take seconds. */
const mostRareWords = 20;
/** There a file tells its kind. */
const ending = 10;

/** A name that somebody else has given, as one sees it: with such a sign in it "gnp.exe" would read "exe.png". */
export function shownName(name: string): string {
  let beginning = withFewRareLetters(name.slice(0, longest), mostRareWords);
  while (slownessOf(beginning) > mostSlowness) beginning = beginning.slice(0, beginning.length / 2);
  const isWhole = name.length <= beginning.length + ending;
  const shown = isWhole ? name : `${beginning.slice(0, longest - ending)}…${name.slice(-ending)}`;
  return shown.replaceAll(direction, "");
}
