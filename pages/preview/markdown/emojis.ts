import codes from "emojibase-data/en/shortcodes/github.json";

/** Emojis by the names that stand for them between colons. Some have several. */
export const emojis: ReadonlyMap<string, string> = new Map(
  Object.entries(codes).flatMap(([numbers, names]) =>
    [names].flat().map((name) => [name, emojiOf(numbers)] as const),
  ),
);

function emojiOf(numbers: string): string {
  const emoji = String.fromCodePoint(...numbers.split("-").map((number) => Number.parseInt(number, 16)));
  // Older signs, such as a heart, are text unless one asks for the emoji.
  return numbers.includes("-") || /\p{Emoji_Presentation}/u.test(emoji) ? emoji : `${emoji}\uFE0F`;
}
