import { previewText } from "#/pages/preview/preview-text";
import type { Bubble } from "./bubble";
import { ownWordsOf } from "./long-text";

/** What is said, or else what is said in the groups: an answer may have been given as one of the steps. */
export function wordsOf(bubbles: readonly Bubble[]): readonly string[] {
  const words = bubbles.flatMap((bubble) => {
    if (bubble.kind === "text") return bubble.text$.peek() || [];
    return bubble.kind === "user-text" ? ownWordsOf(bubble.text) : [];
  });
  if (words.length > 0) return words;
  return bubbles.flatMap((bubble) => ("children" in bubble ? wordsOf(bubble.children) : []));
}

/** The same as a text to copy, with the names of files that one sees. */
export function textOfRow(bubbles: readonly Bubble[], toHostPaths: (text: string) => string): string {
  const words = wordsOf(bubbles).join("\n\n");
  return bubbles[0]?.role === "assistant" ? toHostPaths(words) : words;
}

/** The same with the code and the data that are shown beside the words. */
export const wholeTextOfRow = (bubbles: readonly Bubble[], toHostPaths: (text: string) => string): string =>
  [textOfRow(bubbles, toHostPaths), ...codeOf(bubbles)].filter(Boolean).join("\n\n");

const codeOf = (bubbles: readonly Bubble[]): readonly string[] =>
  bubbles.flatMap((bubble) => {
    if ("children" in bubble) return codeOf(bubble.children);
    if (bubble.kind !== "preview") return [];
    const previews = Object.values(bubble.previews).filter(({ type }) =>
      /^(?:text|json|markdown)\b/.test(type),
    );
    return previews.map(({ data }) => previewText(data, true));
  });
