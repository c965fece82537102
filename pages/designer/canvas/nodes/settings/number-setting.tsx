import type { Writable } from "#/base/cell";
import { NumberField } from "#/pages/designer/handles/values/number-field";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { readCount } from "#/pages/flow/handles/number-input";
import { useValue } from "#/pages/kit/use-value";

interface NumberSettingProps {
  readonly label: string;
  readonly number$: Writable<number | undefined>;
  /** Anything below it removes the setting. */
  readonly min: number;
  readonly readOnly: boolean;
  /** Up to which the buttons and arrow keys count. */
  readonly stepsTo?: number;
}

/** A whole number that a manifest may hold. */
export function NumberSetting({ label, number$, min, readOnly, stepsTo }: NumberSettingProps) {
  const words = useDesignerTexts();
  return (
    <NumberField
      type="integer"
      aria-label={label}
      placeholder={words("inputHandleEditor.unset")}
      value={useValue(number$)}
      readOnly={readOnly}
      onCommit={(text) => number$.set(readCount(text, min))}
      {...(stepsTo !== undefined && {
        steps: { min, max: stepsTo, step: 1, onStep: (next) => number$.set(next) },
      })}
    />
  );
}
