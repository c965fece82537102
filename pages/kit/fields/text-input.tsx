/*
 * Draws a text input that hands its caller the text instead of the event. Props given directly are
 * spread after the field's, so they win over its name and state.
 */
import clsx from "clsx";
import type { ComponentProps } from "react";
import { useField } from "./use-field";
import styles from "./control.module.css";

interface TextInputProps extends Omit<ComponentProps<"input">, "onChange"> {
  readonly onChange?: (text: string) => void;
}

/** One line of text. */
export function TextInput({ className, onChange, ...input }: TextInputProps) {
  return (
    <input
      type="text"
      className={clsx(styles.control, className)}
      onChange={({ currentTarget }) => onChange?.(currentTarget.value)}
      {...useField()}
      {...input}
    />
  );
}
