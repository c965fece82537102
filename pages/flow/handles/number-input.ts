import type { JsonSchema } from "../model/handle-definition";
import { uiOptionsOf } from "../model/ui-options";
import { widgetKindOf } from "../model/widget-kind";

export interface NumberLimits {
  readonly min?: number | undefined;
  readonly max?: number | undefined;
  readonly step: number;
}

/** How far a field for a number goes, and in which steps. */
export function numberLimits(schema: JsonSchema): NumberLimits {
  const [min, max] = [
    [schema.exclusiveMinimum, schema.minimum],
    [schema.exclusiveMaximum, schema.maximum],
  ].map((limits) => limits.find((limit) => typeof limit === "number"));
  const { step = 0 } = uiOptionsOf(schema);
  return { min, max, step: step > 0 ? step : isInteger(schema) ? 1 : 0.01 };
}

/** The next number up or down. It stays within the limits. */
export function stepNumber(value: number, direction: -1 | 1, { min, max, step }: NumberLimits): number {
  // Sums of decimal fractions have a tail that nobody has typed.
  const next = Number((value + direction * step).toPrecision(15));
  return Math.max(min ?? -Infinity, Math.min(max ?? Infinity, next));
}

/** Nothing for a text that is no number: then the former value stays. */
export function readNumber(text: string): number | undefined {
  const number = text.trim() === "" ? NaN : Number(text);
  return Number.isFinite(number) ? number : undefined;
}

/** Why a field can't take what has been typed so far. One of wrong size is none that a program can hold as it is. */
export function findNumberFault(
  text: string,
  type: "number" | "integer",
): "text" | "fraction" | "size" | undefined {
  // One more digit makes a number of "", "-" and "1e".
  const number = [Number(text), Number(`${text.trim()}0`)].find((each) => !Number.isNaN(each));
  if (number === undefined) return "text";
  if (!Number.isFinite(number) || losesDigits(text)) return "size";
  return type === "integer" && !Number.isInteger(number) ? "fraction" : undefined;
}

/** The last digits of a long number, as some services give as ids, would be others without a word. */
export function losesDigits(text: string): boolean {
  const numbers = text.match(/(?<![\d.])\d{16,}(?![\d.e])/gi) ?? [];
  return numbers.some((digits) => BigInt(Number(digits)) !== BigInt(digits));
}

/** A length, a time or a count, as settings take them. */
export function readCount(text: string, least = 0): number | undefined {
  const number = readNumber(text);
  return Number.isSafeInteger(number) && number! >= least ? number : undefined;
}

function isInteger(schema: JsonSchema): boolean {
  return widgetKindOf(schema) === "integer";
}
