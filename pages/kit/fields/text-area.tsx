import clsx from "clsx";
import type { ComponentProps, CSSProperties } from "react";
import { useField } from "./use-field";
import controls from "./control.module.css";
import styles from "./text-area.module.css";

interface TextAreaProps extends Omit<ComponentProps<"textarea">, "onChange" | "style"> {
  /** How many lines it shows at least. It grows with the text. */
  readonly rows?: number;
  readonly onChange?: (text: string) => void;
}

/** Several lines of text. */
export function TextArea({ rows = 3, className, onChange, ...area }: TextAreaProps) {
  return (
    <textarea
      rows={rows}
      className={clsx(controls.control, styles.area, className)}
      style={{ "--rows": rows } as CSSProperties}
      autoComplete="off" // otherwise the browser copies the text into its history
      onChange={({ currentTarget }) => onChange?.(currentTarget.value)}
      {...useField()}
      {...area}
    />
  );
}
