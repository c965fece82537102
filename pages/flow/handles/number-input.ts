import { fieldsOf } from "#/base/read-fields";
import type { JsonSchema } from "../model/handle-definition";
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
  const step = Number(fieldsOf(schema["ui:options"]).step);
  return { min, max, step: step > 0 ? step : isInteger(schema) ? 1 : 0.01 };
}

/** The next number up or down. It stays within the limits. */
export function stepNumber(value: number, direction: -1 | 1, { min, max, step }: NumberLimits): number {
  // Sums of decimal fractions have a tail that nobody has typed.
  const next = Number((value + direction * step).toPrecision(15));
  return Math.max(min ?? -Infinity, Math.min(max ?? Infinity, next));
}

/** Nothing for a text that is no number: then the former value stays. */
export function readNumber(text: string, schema: JsonSchema = {}): number | undefined {
  const number = text.trim() === "" ? NaN : Number(text);
  if (!Number.isFinite(number)) return undefined;
  return isInteger(schema) ? Math.trunc(number) : number;
}

/** Tells whether a text is no number and can't become one when the user types on. */
export function isWrongNumber(text: string, type: "number" | "integer"): boolean {
  // One more digit makes a number of "", "-" and "1e".
  const number = Number(`${text.trim()}0`);
  return Number.isNaN(number) || (type === "integer" && !Number.isInteger(number));
}

/** A length or count, as settings take them. */
export function readCount(text: string): number | undefined {
  const number = readNumber(text);
  return Number.isSafeInteger(number) && number! >= 0 ? number : undefined;
}

function isInteger(schema: JsonSchema): boolean {
  return widgetKindOf(schema) === "integer";
}
