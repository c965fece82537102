import type { Writable } from "#/base/cell";
import { DesignerInput } from "#/pages/designer/kit/designer-input";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { useValue } from "#/pages/kit/use-value";
import { readWholeNumber } from "./whole-number";

interface NumberSettingProps {
  readonly label: string;
  readonly number$: Writable<number | undefined>;
  /** Anything below it removes the setting. */
  readonly min: number;
  readonly readOnly: boolean;
  /** Up to which the arrow keys count. */
  readonly stepsTo?: number;
}

/** A whole number that a manifest may hold. */
export function NumberSetting({ label, number$, min, readOnly, stepsTo }: NumberSettingProps) {
  const words = useDesignerTexts();
  const number = useValue(number$);
  return (
    <DesignerInput
      restoring
      aria-label={label}
      inputMode="numeric"
      placeholder={words("inputHandleEditor.unset")}
      value={number === undefined ? "" : String(number)}
      readOnly={readOnly}
      onCommit={(text) => number$.set(readWholeNumber(text, min))}
      {...(stepsTo !== undefined &&
        !readOnly && {
          onNavigate: (step) => number$.set(Math.min(stepsTo, Math.max(min, (number ?? 0) - step))),
        })}
    />
  );
}
