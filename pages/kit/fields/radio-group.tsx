/*
 * Draws the options as the browser's own radio buttons and reports the value of the one that is
 * picked. Which one is checked follows from the caller's value alone, so undefined checks none.
 */
import { useId } from "react";
import type { Option } from "./option";
import { useField } from "./use-field";
import styles from "./tick.module.css";

interface RadioGroupProps<Value extends string> {
  readonly value: Value | undefined;
  readonly options: readonly Option<Value>[];
  readonly onChange: (value: Value) => void;
  readonly disabled?: boolean;
  readonly "aria-label"?: string;
}

/** One of a few things that need more than a word each. Short ones stand side by side in a `Choice`. */
export function RadioGroup<Value extends string>(props: RadioGroupProps<Value>) {
  const { value, options, onChange } = props;
  // Shared by the inputs of this group and by no other, so that the browser lets arrow keys move
  // among them and keeps a second group on the page apart.
  const name = useId();
  const { disabled = props.disabled ?? false, ...field } = useField();
  return (
    <div role="radiogroup" aria-label={props["aria-label"]} className={styles.group} {...field}>
      {options.map((option) => (
        <label key={option.value} className={styles.row}>
          <input
            type="radio"
            name={name}
            className={styles.tick}
            checked={option.value === value}
            onChange={() => onChange(option.value)}
            disabled={option.disabled || disabled}
          />
          <span>
            {option.label}
            {option.hint && <small className={styles.hint}>{option.hint}</small>}
          </span>
        </label>
      ))}
    </div>
  );
}
