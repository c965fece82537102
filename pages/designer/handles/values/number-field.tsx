import { useState } from "react";
import { DesignerInput, type DesignerInputProps } from "#/pages/designer/kit/designer-input";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { isWrongNumber, type NumberLimits, readNumber, stepNumber } from "#/pages/flow/handles/number-input";
import { StepButtons } from "./step-buttons";

interface NumberFieldProps extends Pick<
  DesignerInputProps,
  "aria-label" | "placeholder" | "disabled" | "readOnly" | "selects" | "onCommit" | "onClear"
> {
  readonly value: number | undefined;
  readonly type: "number" | "integer";
  /** Gets every edit, whatever it is. */
  readonly onType?: (text: string) => void;
  /** What buttons and arrow keys do. Without it, there are none. */
  readonly steps?: NumberLimits & { readonly onStep: (number: number) => void };
}

/** A number, to type or to step through. It says at once when a text is none, and shows the number again at the end. */
export function NumberField({ value, type, onType, steps, ...field }: NumberFieldProps) {
  const words = useDesignerTexts();
  const [typed, setTyped] = useState<string>();
  const canStep = steps && !field.disabled && !field.readOnly;
  const step = (direction: -1 | 1) => {
    setTyped(undefined);
    steps!.onStep(stepNumber(readNumber(typed ?? "") ?? value ?? 0, direction, steps!));
  };
  return (
    <DesignerInput
      {...field}
      quiet={field.readOnly}
      inputMode={type === "integer" ? "numeric" : "decimal"}
      value={typed ?? String(value ?? "")}
      warning={
        typed !== undefined && isWrongNumber(typed, type)
          ? words("inputHandleEditor.typeError", { expected: type })
          : undefined
      }
      onChange={(text) => {
        setTyped(text);
        onType?.(text);
      }}
      onBlur={() => setTyped(undefined)}
      {...(canStep && {
        onNavigate: (direction) => step(direction === -1 ? 1 : -1),
        suffix: <StepButtons onStep={step} />,
      })}
    />
  );
}
