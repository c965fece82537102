import clsx from "clsx";
import { type ComponentProps, type KeyboardEvent, type ReactNode, useContext, useState } from "react";
import { needsEditor } from "#/base/foreign-text/field-weight";
import { TextArea } from "#/pages/kit/fields/text-area";
import { TextInput } from "#/pages/kit/fields/text-input";
import { FieldContext } from "#/pages/kit/fields/use-field";
import { CodeEditor } from "./code-editor";
import styles from "./long-text-area.module.css";

interface LongTextProps {
  readonly value: string;
  /** Without one, the field around it gives the name. */
  readonly "aria-label"?: string;
  readonly placeholder?: string | undefined;
  readonly autoFocus?: boolean | undefined;
  readonly className?: string | undefined;
  readonly onChange?: (text: string) => void;
  readonly onKeyDown?: (event: KeyboardEvent) => void;
}

/** One line that somebody else may have written, such as a name. */
export function LongTextInput(props: LongTextProps & ComponentProps<typeof TextInput>) {
  return <LongText {...props} drawField={(write) => <TextInput {...props} onChange={write} />} />;
}

/** Several lines that somebody else may have written. */
export function LongTextArea(props: LongTextProps & ComponentProps<typeof TextArea>) {
  return <LongText {...props} drawField={(write) => <TextArea {...props} onChange={write} />} />;
}

/**
 * A field draws the whole of its text, and again with each letter that one types. Where that would hold the page up, there is
 * an editor, which draws what is in sight.
 */
function LongText({
  value,
  "aria-label": ownLabel,
  placeholder,
  autoFocus,
  className,
  onChange,
  onKeyDown,
  drawField,
}: LongTextProps & { readonly drawField: (write: (text: string) => void) => ReactNode }) {
  const { label = "", isDisabled = false } = useContext(FieldContext) ?? {};
  const [shown, setShown] = useState(() => ({ value, isLong: needsEditor(value) }));
  // Who writes stays in their field, whatever becomes of the text.
  if (shown.value !== value) setShown({ value, isLong: shown.isLong || needsEditor(value) });
  const write = (text: string) => {
    setShown({ ...shown, value: text });
    onChange?.(text);
  };
  if (!shown.isLong) return drawField(write);
  return (
    <div className={clsx(styles.frame, className)} onKeyDownCapture={onKeyDown}>
      <CodeEditor
        className={styles.text}
        text={value}
        label={ownLabel ?? label}
        readOnly={isDisabled}
        placeholder={placeholder}
        isField
        autoFocus={autoFocus}
        onChange={write}
      />
    </div>
  );
}
