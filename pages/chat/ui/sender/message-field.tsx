import { type ClipboardEvent, type RefObject, useLayoutEffect } from "react";
import { sendOnEnter } from "./send-on-enter";
import styles from "./message-field.module.css";

interface MessageFieldProps {
  readonly field: RefObject<HTMLTextAreaElement | null>;
  readonly text: string;
  readonly placeholder: string;
  /** Something else is about to write here. */
  readonly readOnly: boolean;
  readonly onChange: (text: string) => void;
  readonly onSend: () => void;
  readonly onPasteFiles: (files: readonly File[]) => void;
}

/** So much text fills the field in any window. */
const fillingLength = 2000;

/**
 * Where the message is written. The browser's own field keeps the text, so that input methods and undo work as
 * everywhere; it is told only of changes from elsewhere.
 */
export function MessageField(props: MessageFieldProps) {
  const { field, text, placeholder, readOnly, onChange, onSend, onPasteFiles } = props;
  useLayoutEffect(() => {
    if (field.current!.value !== text) replaceText(field.current!, text);
  }, [field, text]);

  function pasteFiles(event: ClipboardEvent): void {
    const { files, types } = event.clipboardData;
    // Office programs add a picture of the text that was copied.
    const isRichText = types.includes("text/plain") && types.includes("text/html");
    if (files.length === 0 || isRichText) return;
    event.preventDefault();
    onPasteFiles([...files]);
  }

  return (
    <textarea
      ref={field}
      className={styles.field}
      data-filled={text.length > fillingLength || undefined}
      rows={2}
      placeholder={placeholder}
      readOnly={readOnly}
      aria-label={placeholder}
      onChange={(event) => onChange(event.currentTarget.value)}
      onKeyDown={(event) => sendOnEnter(event, onSend)}
      onPaste={pasteFiles}
    />
  );
}

/** Undo brings back what stood there. */
function replaceText(field: HTMLTextAreaElement, text: string): void {
  if (field.value && text) {
    field.focus();
    field.select();
    if (document.execCommand("insertText", false, text)) return;
  }
  field.value = text;
}
