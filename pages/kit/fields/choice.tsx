/*
 * Shows options as a group of radio buttons, drawn by Base UI, and reports the picked one through
 * `onChange`.
 */
import { Radio } from "@base-ui/react/radio";
import { RadioGroup } from "@base-ui/react/radio-group";
import type { Option } from "./option";
import { useField } from "./use-field";
import styles from "./choice.module.css";

/**
 * `Value` is usually a union of strings, so that the options and the handler are checked against
 * the same set.
 */
interface ChoiceProps<Value extends string> {
  readonly value: Value;
  readonly options: readonly Option<Value>[];
  readonly onChange: (value: Value) => void;
  readonly disabled?: boolean;
  /** What is chosen. */
  readonly "aria-label"?: string;
}

/** One of a few things, all of them in sight. */
export function Choice<Value extends string>({ options, onChange, ...group }: ChoiceProps<Value>) {
  // The group's own props are spread after those of the field, so `disabled` or `aria-label` given
  // here wins over the field's.
  return (
    <RadioGroup className={styles.group} onValueChange={onChange} {...useField()} {...group}>
      {options.map((option) => (
        <Radio.Root
          key={option.value}
          value={option.value}
          disabled={option.disabled}
          className={styles.option}
        >
          {option.icon && <i className={option.icon} aria-hidden />}
          {option.label}
        </Radio.Root>
      ))}
    </RadioGroup>
  );
}
