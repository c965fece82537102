import { numberLimits, readNumber, stepNumber } from "#/pages/designer/handles/model/number-input";
import { DesignerInput } from "#/pages/designer/kit/designer-input";
import type { JsonSchema } from "#/pages/flow/model/handle-definition";
import { StepButtons } from "./step-buttons";

interface NumberEntryProps {
  readonly value: unknown;
  readonly onChange: (value: number) => void;
  /** How far it goes, and in which steps. */
  readonly schema?: JsonSchema;
  readonly onClear?: (() => void) | undefined;
  readonly disabled: boolean;
  readonly "aria-label"?: string;
}

const anyNumber: JsonSchema = { type: "number" };

/** A number, to type or to step through with buttons and arrow keys. A text that is none changes nothing. */
export function NumberEntry({ value, onChange, schema = anyNumber, disabled, ...field }: NumberEntryProps) {
  const shown = Number(value) || 0;
  const step = (direction: -1 | 1) => {
    if (!disabled) onChange(stepNumber(shown, direction, numberLimits(schema)));
  };
  return (
    <DesignerInput
      {...field}
      inputMode="decimal"
      selects="click"
      restoring
      value={String(shown)}
      readOnly={disabled}
      quiet={disabled}
      onChange={(text) => {
        const number = readNumber(text, schema);
        if (number !== undefined) onChange(number);
      }}
      onNavigate={(direction) => step(direction === -1 ? 1 : -1)}
      suffix={!disabled && <StepButtons onStep={step} />}
    />
  );
}
