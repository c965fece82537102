import { tryStringifyJson } from "./json";
import { Option } from "./option";

// Readers of fields from outside: a field of the wrong type reads as none, and nothing fails.

export function parseNumberOption(value: unknown): Option<number> {
  if (value !== null && !["number", "string", "boolean"].includes(typeof value)) return Option.none;
  return Option.some(Number(value)).filter((number) => !Number.isNaN(number));
}

/** A text as it is, null as the empty text, and any other value as its JSON text. */
export function parseTextOption(value: unknown): Option<string> {
  if (typeof value === "string") return Option.some(value);
  if (value === null) return Option.some("");
  const text = tryStringifyJson(value, false);
  return text === undefined ? Option.none : Option.some(text);
}

/** Exactly three numbers joined by dots, such as 1.2.3. */
export function parseVersionOption(value: unknown): Option<string> {
  return parseTextOption(value).filter((text) => /^\d+\.\d+\.\d+$/.test(text));
}

/** A text to show for any value: itself, nothing for nothing, else JSON, else its plain text form. */
export function toText(value: unknown): string {
  if (typeof value === "string") return value;
  return value === undefined || value === null ? "" : (tryStringifyJson(value, false) ?? plainText(value));
}

/** What `String` gives, or the empty text where even that fails. */
export function plainText(value: unknown): string {
  try {
    return String(value);
  } catch {
    return "";
  }
}
