import clsx from "clsx";
import { type ComponentProps, type KeyboardEvent, useState } from "react";
import { fieldWeight, mostInField } from "#/base/foreign-text/field-weight";
import { TextArea } from "#/pages/kit/fields/text-area";
import { CodeEditor } from "./code-editor";
import styles from "./long-text-area.module.css";

interface LongTextAreaProps extends Omit<ComponentProps<typeof TextArea>, "onKeyDown"> {
  readonly value: string;
  readonly "aria-label": string;
  readonly onKeyDown?: (event: KeyboardEvent) => void;
}

/**
 * Several lines of text that somebody else may have written. A field draws the whole of it, and again with each letter that one
 * types. Where that would hold the page up, there is an editor, which draws what is in sight.
 */
export function LongTextArea(props: LongTextAreaProps) {
  const { value, "aria-label": label, placeholder, autoFocus, className, onChange, onKeyDown } = props;
  const [field, setField] = useState(() => ({ value, isLong: isLong(value) }));
  // Who writes stays in their field, whatever becomes of the text.
  if (field.value !== value) setField({ value, isLong: field.isLong || isLong(value) });
  const write = (text: string) => {
    setField({ ...field, value: text });
    onChange?.(text);
  };
  if (!field.isLong) return <TextArea {...props} onChange={write} />;
  return (
    <div className={clsx(styles.frame, className)} onKeyDownCapture={onKeyDown}>
      <CodeEditor
        className={styles.text}
        text={value}
        label={label}
        placeholder={placeholder}
        isField
        autoFocus={autoFocus}
        onChange={write}
      />
    </div>
  );
}

const isLong = (text: string): boolean => fieldWeight(text) > mostInField;
