/*
 * Wraps the library's input so that a caller's `onChange` gets the entered text itself and not an
 * event.
 */
import { Input } from "@base-ui/react/input";
import clsx from "clsx";
import type { ComponentProps } from "react";
import styles from "./text-input.module.css";

interface TextInputProps extends Omit<ComponentProps<typeof Input>, "className" | "onChange"> {
  readonly className?: string;
  readonly onChange?: (text: string) => void;
}

/** One line of text. */
export function TextInput({ className, onChange, ...input }: TextInputProps) {
  // `className` is taken out of the spread props, so a caller's class joins the input's own style
  // and doesn't replace it.
  return <Input className={clsx(styles.input, className)} onValueChange={onChange} {...input} />;
}
