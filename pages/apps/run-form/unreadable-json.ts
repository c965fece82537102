/** Stands for what somebody has typed that is no JSON, or isn't yet. It never leaves the form. */
export class UnreadableJson {
  readonly text: string;
  /** It is JSON, but has a number that no program here can hold. */
  readonly isTooLong: boolean;

  constructor(text: string, isTooLong = false) {
    this.text = text;
    this.isTooLong = isTooLong;
  }
}

/** What a text says as JSON; nothing for an empty one. */
export function readJson(text: string): unknown {
  if (text.trim() === "") return undefined;
  try {
    const value = JSON.parse(text) as unknown;
    return losesDigits(text) ? new UnreadableJson(text, true) : value;
  } catch {
    return new UnreadableJson(text);
  }
}

/** The last digits of a long number, as some services give as ids, would be others without a word. */
function losesDigits(json: string): boolean {
  const numbers =
    json.replaceAll(/"[^"\\]*(?:\\.[^"\\]*)*"/g, '""').match(/(?<![\d.])\d{16,}(?![\d.e])/gi) ?? [];
  return numbers.some((digits) => BigInt(Number(digits)) !== BigInt(digits));
}
