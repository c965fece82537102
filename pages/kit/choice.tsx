import { Radio } from "@base-ui/react/radio";
import { RadioGroup } from "@base-ui/react/radio-group";
import styles from "./choice.module.css";

interface ChoiceProps<Value extends string> {
  /** What is chosen, for screen readers. */
  readonly label: string;
  readonly value: Value;
  readonly options: readonly {
    readonly value: Value;
    readonly label: string;
    /** The class of an icon. */
    readonly icon?: string;
  }[];
  readonly onChange: (value: Value) => void;
}

/** One of a few things, all of them in sight. */
export function Choice<Value extends string>({ label, value, options, onChange }: ChoiceProps<Value>) {
  return (
    <RadioGroup aria-label={label} value={value} onValueChange={onChange} className={styles.group}>
      {options.map((option) => (
        <Radio.Root key={option.value} value={option.value} className={styles.option}>
          {option.icon && <i className={option.icon} aria-hidden />}
          {option.label}
        </Radio.Root>
      ))}
    </RadioGroup>
  );
}
