import { NumberField } from "@base-ui/react/number-field";
import type { BaseUIEvent } from "@base-ui/react/types";
import clsx from "clsx";
import { type KeyboardEvent, useState } from "react";
import { flushSync } from "react-dom";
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

/** The kit takes an "E" in this format alone. */
const withExponent = { ...allDigits, notation: "scientific" } as const;

/** A number, to type or to step through with arrows. An entry outside the limits moves to the nearest of them. */
export function NumberInput({ value, onChange, className, placeholder, ...range }: NumberInputProps) {
  const language = useLanguage();
  const words = tableTranslate(kitWords, language);
  const { id, disabled, ...field } = useField();
  const { "aria-label": label, ...limits } = range;
  const [hasExponent, setHasExponent] = useState(false);

  /** By itself the kit swallows the letter of "1e3", and 13 is left. */
  function writeExponent(event: BaseUIEvent<KeyboardEvent<HTMLInputElement>>): void {
    const { key, currentTarget: input, ctrlKey, altKey, metaKey } = event;
    const before = input.value.slice(0, input.selectionStart ?? 0);
    if (/^[+-]$/.test(key) && before.endsWith("E")) event.preventBaseUIHandler();
    if (!/^e$/i.test(key) || ctrlKey || altKey || metaKey || !/\d$/.test(before)) return;
    event.preventDefault();
    flushSync(() => setHasExponent(true));
    document.execCommand("insertText", false, "E");
  }
  return (
    <NumberField.Root
      className={clsx(styles.root, className)}
      id={id}
      locale={language}
      format={hasExponent ? withExponent : allDigits}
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
          onKeyDown={writeExponent}
          onBlur={() => setHasExponent(false)}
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
