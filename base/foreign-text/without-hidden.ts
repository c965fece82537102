/** Emojis and some scripts join letters by these, or ask for another form of one. They need one or two at a place. */
const joiner = String.raw`[\p{Variation_Selector}\u180E\u200C\u200D]`;
const manyJoiners = new RegExp(`(${joiner}{2})${joiner}+`, "gu");
/** Letters that nobody sees. The flags of regions name these by some. */
const unseen = new RegExp(
  String.raw`(\u{1F3F4}[\u{E0030}-\u{E007A}]{3,6}\u{E007F})|(?!${joiner})\p{Default_Ignorable_Code_Point}`,
  "gu",
);
/** One of them looks like a letter to programs. */
const blanks = /[\s\u2800]{4,}/g;
const lineEnd = /\r\n?|[\n\u2028\u2029]/;
const most = { lines: 4, letters: 200 };

/**
 * A text from outside that is to go to a model or a program, without what people wouldn't find in it: letters that don't show,
 * and the room that pushes its rest out of sight.
 */
export function withoutHidden(text: string): string {
  return text
    .replaceAll(unseen, "$1")
    .replaceAll(manyJoiners, "$1")
    .replaceAll(blanks, (room) => {
      if (room.split(lineEnd).length > most.lines) return "\n\n";
      return room.length > most.letters ? " " : room;
    });
}
