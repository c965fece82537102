import { type ReactNode, useEffect, useRef } from "react";
import { useField } from "./use-field";
import styles from "./tick.module.css";

interface CheckboxProps {
  readonly label: string;
  readonly hint?: ReactNode;
  /** "some" stands for a list of which only a part is checked. */
  readonly checked: boolean | "some";
  readonly onChange: (isChecked: boolean) => void;
  readonly disabled?: boolean;
}

/** Something that holds or doesn't, and takes effect with the rest of a form. What acts at once is a `Switch`. */
export function Checkbox({ label, hint, checked, onChange, disabled }: CheckboxProps) {
  const { disabled: isFieldDisabled, "aria-labelledby": _label, ...field } = useField();
  const box = useRef<HTMLInputElement>(null);
  useEffect(() => {
    box.current!.indeterminate = checked === "some";
  }, [checked]);
  return (
    <label className={styles.row}>
      <input
        ref={box}
        type="checkbox"
        className={styles.tick}
        checked={checked === true}
        onChange={({ currentTarget }) => onChange(currentTarget.checked)}
        disabled={disabled ?? isFieldDisabled}
        {...field}
      />
      <span>
        {label}
        {hint && <small className={styles.hint}>{hint}</small>}
      </span>
    </label>
  );
}
