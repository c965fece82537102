import { NumberField } from "@base-ui/react/number-field";
import clsx from "clsx";
import kitWords from "#/texts/source/tables/kit";
import { tableTranslate } from "#/texts/table-translate";
import { useLanguage } from "../use-translate";
import { useField } from "./use-field";
import controls from "./control.module.css";
import styles from "./number-input.module.css";

interface NumberInputProps {
  /** Nothing while the field is empty. */
  readonly value: number | undefined;
  readonly onChange: (value: number | undefined) => void;
  readonly min?: number;
  readonly max?: number;
  readonly step?: number;
  readonly placeholder?: string;
  readonly disabled?: boolean;
  readonly name?: string;
  readonly "aria-label"?: string;
  readonly className?: string;
}

/** By default the rest of a number would be hidden. */
const allDigits = { maximumFractionDigits: 20 };

/** A number, to type or to step through with arrows. An entry outside the limits moves to the nearest of them. */
export function NumberInput({ value, onChange, className, placeholder, ...range }: NumberInputProps) {
  const language = useLanguage();
  const words = tableTranslate(kitWords, language);
  const { id, disabled, ...field } = useField();
  const { "aria-label": label, ...limits } = range;
  return (
    <NumberField.Root
      className={clsx(styles.root, className)}
      id={id}
      locale={language}
      format={allDigits}
      value={value ?? null}
      // Steps through decimal fractions leave a tail that nobody has typed.
      onValueChange={(next, { direction }) =>
        onChange(direction && next !== null ? Number(next.toPrecision(15)) : (next ?? undefined))
      }
      disabled={disabled}
      {...limits}
    >
      <NumberField.Group className={clsx(controls.control, styles.frame)}>
        <NumberField.Input
          className={styles.input}
          placeholder={placeholder}
          aria-label={label}
          aria-roledescription={words("numberField")}
          {...field}
        />
        <span className={styles.steps}>
          <NumberField.Increment aria-label={words("increase")} className={styles.step}>
            <i className="i-hugeicons:arrow-up-01" aria-hidden />
          </NumberField.Increment>
          <NumberField.Decrement aria-label={words("decrease")} className={styles.step}>
            <i className="i-hugeicons:arrow-down-01" aria-hidden />
          </NumberField.Decrement>
        </span>
      </NumberField.Group>
    </NumberField.Root>
  );
}
