import { type ClipboardEvent, type RefObject, useLayoutEffect, useState } from "react";
import { withoutUnseen } from "#/base/foreign-text/without-hidden";
import { FieldPictures } from "./field-pictures";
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
  const { field, placeholder, readOnly, onChange, onSend, onPasteFiles } = props;
  const [pictures] = useState(() => new FieldPictures());
  const text = pictures.takeOut(props.text);
  useLayoutEffect(() => {
    markFilled(field.current!, text);
    if (field.current!.value !== text) replaceText(field.current!, text);
  }, [field, text]);

  function paste(event: ClipboardEvent): void {
    const { files, types } = event.clipboardData;
    const pasted = event.clipboardData.getData("text/plain");
    const shown = pictures.takeOut(withoutUnseen(pasted)); // prompts are copied from anywhere
    if (!readOnly) markFilled(field.current!, text + shown);
    // Office programs add a picture of the text that was copied.
    const isRichText = types.includes("text/plain") && types.includes("text/html");
    if (files.length > 0 && !isRichText) {
      event.preventDefault();
      onPasteFiles([...files]);
    } else if (shown !== pasted && !readOnly) {
      event.preventDefault();
      insertText(shown);
    }
  }

  /** Elsewhere a mark would say nothing. */
  function copy(event: ClipboardEvent): void {
    const { value, selectionStart, selectionEnd } = field.current!;
    const selected = value.slice(selectionStart, selectionEnd);
    const whole = pictures.putBack(selected);
    if (whole === selected) return;
    event.preventDefault();
    event.clipboardData.setData("text/plain", whole);
    if (event.type === "cut") document.execCommand("delete");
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
      onChange={(event) => onChange(pictures.putBack(event.currentTarget.value))}
      onKeyDown={(event) => sendOnEnter(event, onSend)}
      onPaste={paste}
      onCopy={copy}
      onCut={copy}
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
    insertText(text);
    field.setSelectionRange(text.length, text.length);
  }
  if (field.value !== text) field.value = text;
}

/** Puts a text in place of what is selected in the field that one writes in. */
function insertText(text: string): void {
  // As a mere text, each of its lines would take a millisecond.
  const markup = text.replaceAll("&", "&amp;").replaceAll("<", "&lt;");
  document.execCommand("insertHTML", false, markup);
}
