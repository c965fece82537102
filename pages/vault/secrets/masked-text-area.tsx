/*
 * Wraps the kit's text area so that its content is readable only while it has the focus. The
 * caller owns the text and learns of each change and of the blur.
 */
import { type FocusEvent, useState } from "react";
import { TextArea } from "#/pages/kit/fields/text-area";

interface MaskedTextAreaProps {
  readonly label: string;
  readonly value: string;
  /**
   * Sets aria-invalid alone; the words of the fault are up to the caller.
   */
  readonly isWrong: boolean;
  readonly disabled: boolean;
  readonly onChange: (text: string) => void;
  readonly onBlur: (event: FocusEvent) => void;
}

/** Shows its text only to who writes it. */
export function MaskedTextArea({ label, value, isWrong, disabled, onChange, onBlur }: MaskedTextAreaProps) {
  // While false, a filled value is replaced by eight dots whatever its length, and an empty one
  // stays empty so that the placeholder can show.
  const [hasFocus, setHasFocus] = useState(false);
  return (
    <TextArea
      rows={1}
      aria-label={label}
      aria-invalid={isWrong || undefined}
      placeholder={label}
      value={hasFocus || !value ? value : "········"}
      disabled={disabled}
      spellCheck={false} // some browsers send the text away for it
      onChange={onChange}
      onFocus={() => setHasFocus(true)}
      onBlur={(event) => {
        setHasFocus(false);
        onBlur(event);
      }}
    />
  );
}
