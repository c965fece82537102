import { useEffect, useRef, useState } from "react";
import { observe } from "#/base/cell";
import { failureText } from "#/pages/client/failure-text";
import { detectPaymentRequired } from "#/pages/client/payment-required";
import { toast } from "#/pages/kit/toast";
import { useTranslate } from "#/pages/kit/use-translate";
import type { EditorConversation } from "./editor-conversation";
import { type EditorEvent, missingForEdit } from "./editor-state";
import { type EditPhase, type PictureEdit, prepareEdit } from "./prepare-edit";

const key = "image-edit";

interface PictureEditing {
  /** Absent while nothing is being sent. */
  readonly phase: EditPhase | undefined;
  readonly send: (edit: PictureEdit) => Promise<void>;
}

/** Asks for edits, and brings what the answers hold into the editor. */
export function usePictureEdit(
  conversation: EditorConversation,
  awaited: string | undefined,
  dispatch: (event: EditorEvent) => void,
): PictureEditing {
  const t = useTranslate();
  const [phase, setPhase] = useState<EditPhase>();
  const isSending = useRef(false);

  useEffect(() => {
    if (awaited === undefined) return undefined;
    return observe(conversation.answerTo(awaited), (answer) => {
      if (!answer) return;
      if (answer.errorText !== undefined) toast.close(key);
      dispatch({ type: "answered", userMessageId: awaited, ...answer });
    });
  }, [conversation, awaited, dispatch]);

  /** Tells the user why not. */
  function canSend(edit: PictureEdit): boolean {
    const obstacle = conversation.isRunning$.peek()
      ? "imageEditor.messages.requestInProgress"
      : missingForEdit(edit);
    if (obstacle) toast.warning(t(obstacle), { key });
    return !obstacle;
  }

  /** Pictures take a while to upload. Who has opened the editor again meanwhile may have written something else. */
  function forgetSent(prompt: string): void {
    const { draft$ } = conversation;
    if (draft$.peek().trim() === prompt) draft$.set("");
  }

  async function send(edit: PictureEdit): Promise<void> {
    if (isSending.current || !canSend(edit)) return;
    isSending.current = true;
    setPhase("submitting");
    try {
      const { input, attachments } = await prepareEdit(edit, conversation, t, setPhase);
      // Something else may have been asked meanwhile.
      const userMessageId = canSend(edit) ? conversation.send(input, attachments) : undefined;
      if (userMessageId) {
        forgetSent(edit.prompt); // here, for the editor may have closed
        dispatch({ type: "sent", userMessageId });
        toast.success(t("imageEditor.messages.submitSuccess"), { key });
      }
    } catch (error) {
      console.warn("[image editor] an edit was not sent", error);
      // Without credits another try fails too.
      const needsPayment = detectPaymentRequired(error) !== undefined;
      toast.error(needsPayment ? failureText(error, t) : t("imageEditor.messages.submitError"), { key });
    }
    isSending.current = false;
    setPhase(undefined);
  }
  return { phase, send };
}
