/** A text without the room that it takes for its layout. */
export function summarizeTextCard(text: string): string {
  return text
    .replaceAll(/\t+/g, " ")
    .replaceAll(/ {2,}/g, " ")
    .replaceAll(/\n{3,}/g, "\n\n")
    .trim();
}
