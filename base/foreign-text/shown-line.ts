import { slownessOf } from "./field-weight";
import { inWrittenOrder } from "./written-order";

/** Nobody reads more of it in a line, and a line of a million letters takes a window long to draw. */
const longest = 1000;
/** A description in any script is lighter. Of lines that mix them letter by letter, a list would take as long as a book. */
const mostSlowness = 10_000;
/** Beyond what any script needs on a letter. Hundreds would stand above each other, and over what lies around the line. */
const piledUp = /(\p{M}{8})\p{M}+/gu;
/** There a file tells its kind. */
const ending = 10;

/**
 * A name, a description or a reason that somebody else has written, as one sees it. With a sign of direction in it "gnp.exe"
 * would read "exe.png".
 */
export function shownLine(text: string): string {
  let beginning = text.slice(0, longest);
  while (slownessOf(beginning) > mostSlowness) beginning = beginning.slice(0, beginning.length / 2);
  const isWhole = text.length <= beginning.length + ending;
  const shown = isWhole ? text : `${beginning.slice(0, longest - ending)}…${text.slice(-ending)}`;
  return inWrittenOrder(shown).replaceAll(piledUp, "$1");
}
