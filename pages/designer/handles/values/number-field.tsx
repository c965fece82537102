import { useState } from "react";
import { DesignerInput, type DesignerInputProps } from "#/pages/designer/kit/designer-input";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import {
  findNumberFault,
  type NumberLimits,
  readNumber,
  stepNumber,
} from "#/pages/flow/handles/number-input";
import { StepButtons } from "./step-buttons";

interface NumberFieldProps extends Pick<
  DesignerInputProps,
  "aria-label" | "placeholder" | "disabled" | "readOnly" | "selects" | "onCommit" | "onClear"
> {
  readonly value: number | undefined;
  readonly type: "number" | "integer";
  /** Gets every edit. For a number that can't be taken it is the former one. */
  readonly onType?: (text: string) => void;
  /** What buttons and arrow keys do. Without it, there are none. */
  readonly steps?: NumberLimits & { readonly onStep: (number: number) => void };
}

/**
 * A number, to type or to step through. It says at once why it can't take a text, and shows the number again at the end.
 */
export function NumberField({ value, type, onType, onCommit, steps, ...field }: NumberFieldProps) {
  const words = useDesignerTexts();
  const [typed, setTyped] = useState<{ readonly text: string; readonly former: number | undefined }>();
  const fault = typed && findNumberFault(typed.text, type);
  const canStep = steps && !field.disabled && !field.readOnly;
  const step = (direction: -1 | 1) => {
    const from = fault ? undefined : readNumber(typed?.text ?? "");
    setTyped(undefined);
    steps!.onStep(stepNumber(from ?? value ?? 0, direction, steps!));
  };
  return (
    <DesignerInput
      {...field}
      quiet={field.readOnly}
      inputMode={type === "integer" ? "numeric" : "decimal"}
      value={typed?.text ?? String(value ?? "")}
      warning={
        fault &&
        (fault === "size"
          ? words("inputHandleEditor.numberTooLong")
          : words("inputHandleEditor.typeError", { expected: type }))
      }
      onChange={(text) => {
        const former = typed ? typed.former : value;
        setTyped({ text, former });
        const isRefused = ["fraction", "size"].includes(findNumberFault(text, type) ?? "");
        onType?.(isRefused ? String(former ?? "") : text);
      }}
      onCommit={(text) => {
        if (!findNumberFault(text, type)) onCommit?.(text);
      }}
      onBlur={() => setTyped(undefined)}
      {...(canStep && {
        onNavigate: (direction) => step(direction === -1 ? 1 : -1),
        suffix: <StepButtons onStep={step} />,
      })}
    />
  );
}
