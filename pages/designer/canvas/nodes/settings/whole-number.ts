/** The number with which a text begins; nothing for other texts, and for what is less than `min`. */
export function readWholeNumber(text: string, min: number): number | undefined {
  const number = Number.parseInt(text, 10);
  return Number.isSafeInteger(number) && number >= min ? number : undefined;
}
