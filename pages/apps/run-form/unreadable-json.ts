import { losesDigits } from "#/pages/flow/handles/number-input";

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
    return losesDigits(text.replaceAll(/"[^"\\]*(?:\\.[^"\\]*)*"/g, '""'))
      ? new UnreadableJson(text, true)
      : value;
  } catch {
    return new UnreadableJson(text);
  }
}
