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
    markFilled(field.current!, text);
    if (field.current!.value !== text) replaceText(field.current!, text);
  }, [field, text]);

  function paste(event: ClipboardEvent): void {
    const { files, types } = event.clipboardData;
    if (!readOnly) markFilled(field.current!, text + event.clipboardData.getData("text/plain"));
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
      rows={2}
      placeholder={placeholder}
      readOnly={readOnly}
      aria-label={placeholder}
      autoComplete="off" // otherwise the browser copies the text into its history
      onChange={(event) => onChange(event.currentTarget.value)}
      onKeyDown={(event) => sendOnEnter(event, onSend)}
      onPaste={paste}
    />
  );
}

/** Before a long text is there, so that the browser needn't find out how high it is. */
function markFilled(field: HTMLTextAreaElement, text: string): void {
  field.toggleAttribute("data-filled", text.length > fillingLength);
}

/** Undo brings back what stood there. */
function replaceText(field: HTMLTextAreaElement, text: string): void {
  if (field.value && text) {
    field.focus();
    field.select();
    // As a mere text, each of its lines would take a millisecond.
    const markup = text.replaceAll("&", "&amp;").replaceAll("<", "&lt;");
    document.execCommand("insertHTML", false, markup);
    field.setSelectionRange(text.length, text.length);
  }
  if (field.value !== text) field.value = text;
}
