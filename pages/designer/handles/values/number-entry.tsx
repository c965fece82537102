/*
 * Wraps the number field for values that must be numbers: typed text is parsed before it is passed
 * on, and steps go to the same `onChange`.
 */
import { numberLimits, readNumber } from "#/pages/flow/handles/number-input";
import type { JsonSchema } from "#/pages/flow/model/handle-definition";
import { widgetKindOf } from "#/pages/flow/model/widget-kind";
import { NumberField } from "./number-field";

interface NumberEntryProps {
  readonly value: unknown;
  readonly onChange: (value: number) => void;
  /** How far it goes, and in which steps. */
  readonly schema?: JsonSchema;
  readonly onClear?: (() => void) | undefined;
  readonly disabled: boolean;
  readonly "aria-label"?: string;
}

/**
 * Used where no schema is given: any number, not just integers.
 */
const anyNumber: JsonSchema = { type: "number" };

/** A number that is always there. A text that is none changes nothing. */
export function NumberEntry({ value, onChange, schema = anyNumber, disabled, ...field }: NumberEntryProps) {
  // A value that is no number is shown as 0, since `Number(undefined)` is NaN and falls through to
  // 0; the text "7" is shown as 7.
  return (
    <NumberField
      {...field}
      selects="click"
      value={Number(value) || 0}
      type={widgetKindOf(schema) === "integer" ? "integer" : "number"}
      readOnly={disabled}
      onType={(text) => {
        // Typing "12" reports 12. A text without a number gives undefined, and the owner keeps its
        // last value.
        const number = readNumber(text);
        if (number !== undefined) onChange(number);
      }}
      steps={{ ...numberLimits(schema), onStep: onChange }}
    />
  );
}
