/*
 * Draws a value of any type as a switch, by whether it is truthy: null and undefined are off, and
 * even the text "false" is on.
 */
import { ToggleSwitch } from "#/pages/designer/kit/toggle-switch";

interface BooleanEntryProps {
  readonly value: unknown;
  readonly onChange: (value: boolean) => void;
  readonly onClear?: (() => void) | undefined;
  readonly disabled: boolean;
}

/** The words are those of the data itself, in every language. */
const label = { true: "true", false: "false" };

export function BooleanEntry({ value, onChange, onClear, disabled }: BooleanEntryProps) {
  return (
    <ToggleSwitch
      checked={Boolean(value)}
      label={label}
      onChange={onChange}
      onClear={onClear}
      disabled={disabled}
    />
  );
}
