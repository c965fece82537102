/** Of more in a row, a search for all together would fail. */
const mostAtOnce = 1_000_000;

/**
 * By these, emojis and some scripts join letters, ask for another form of one, or tell in which direction it stands. They need
 * one or two at a place.
 */
const forming = String.raw`[\p{Variation_Selector}\u180E\u200C-\u200F\u061C\u2066-\u2069]`;
const manyForming = new RegExp(`(${forming}{2})${forming}{1,${mostAtOnce}}`, "gu");
/** The flags of regions name these by letters that don't show. */
const unseen = new RegExp(
  String.raw`(\u{1F3F4}[\u{E0030}-\u{E007A}]{3,6}\u{E007F})|(?!${forming})\p{Default_Ignorable_Code_Point}`,
  "gu",
);

/** Takes away letters that nobody sees. Models read them all the same. */
export function withoutUnseen(text: string): string {
  return text.replaceAll(unseen, "$1").replaceAll(manyForming, "$1");
}

/** One of them looks like a letter to programs. */
const blanks = new RegExp(String.raw`[\s\u2800]{4,${mostAtOnce}}`, "g");
const lineEnd = /\r\n?|[\n\u2028\u2029]/;
/** A line of code may begin far in. */
const most = { breaks: 3, indent: 200, letters: 40 };

/**
 * A text from outside that is to go to a model or a program, without what people wouldn't find in it: letters that don't show,
 * and the room that pushes its rest out of sight.
 */
export function withoutHidden(text: string): string {
  return withoutUnseen(text).replaceAll(blanks, (room) => {
    const lines = room.split(lineEnd);
    const breaks = lines.length - 1;
    const gap = lines[breaks]!;
    const isLong = gap.length > (breaks > 0 ? most.indent : most.letters);
    return "\n".repeat(breaks > most.breaks ? 2 : breaks) + (isLong ? " " : gap);
  });
}
