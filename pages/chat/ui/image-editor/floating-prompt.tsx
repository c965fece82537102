/*
 * Pairs a text field with the send button and feeds both from the same sending props. What is
 * typed goes out as write events and comes back through the state, so the field holds no text of
 * its own.
 */
import type { Dispatch } from "react";
import { TextInput } from "#/pages/kit/fields/text-input";
import { useTranslate } from "#/pages/kit/use-translate";
import { sendUnlessShift } from "../sender/send-on-enter";
import type { EditorEvent } from "./editor-state";
import { type EditSending, isUnderWay, SendEditButton } from "./send-edit-button";
import styles from "./floating-prompt.module.css";

interface FloatingPromptProps extends EditSending {
  readonly dispatch: Dispatch<EditorEvent>;
}

/** Asks what is to become of the region that was marked. */
export function FloatingPrompt({ dispatch, ...sending }: FloatingPromptProps) {
  const t = useTranslate();
  // The field is locked while an edit is under way, so the prompt can't be changed here until that
  // is over.
  return (
    <div className={styles.prompt}>
      <TextInput
        aria-label={t("imageEditor.prompt.label")}
        placeholder={t("imageEditor.prompt.placeholder")}
        value={sending.state.prompt}
        disabled={isUnderWay(sending)}
        onChange={(text) => dispatch({ type: "write", prompt: text })}
        onKeyDown={(event) => sendUnlessShift(event, sending.onSend)}
      />
      <SendEditButton {...sending} />
    </div>
  );
}
