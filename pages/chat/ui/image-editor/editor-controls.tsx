/*
 * Shows the controls that go with the picture: an error, the marked region, the prompt, the strip
 * of pictures and the send button, each only where it applies. Input goes out as editor events
 * through `dispatch`, and the changed state comes back in `sending.state`. The prompt field here
 * belongs to the smart tool; inpainting has its prompt on the stage instead, so the send button is
 * left out for it.
 */
import { type Dispatch, useEffect, useRef } from "react";
import { Field } from "#/pages/kit/fields/field";
import { TextArea } from "#/pages/kit/fields/text-area";
import { isKeyboardFree } from "#/pages/kit/keyboard-holder";
import { useTranslate } from "#/pages/kit/use-translate";
import { ErrorCard } from "../../render/error-card";
import { sendUnlessShift } from "../sender/send-on-enter";
import { boundsInPercent } from "./edit-instruction";
import { editTools } from "./edit-tools";
import type { EditorEvent } from "./editor-state";
import { boundsOf } from "./mask-strokes";
import { PictureStrip } from "./picture-strip";
import { type EditSending, isUnderWay, SendEditButton } from "./send-edit-button";
import styles from "./editor-controls.module.css";

/**
 * Everything but `dispatch` is kept together as `sending`, so it can be handed on whole to
 * `isUnderWay` and the send button.
 */
interface EditorControlsProps extends EditSending {
  readonly dispatch: Dispatch<EditorEvent>;
}

/** What the user wants to have changed, in words. */
export function EditorControls({ dispatch, ...sending }: EditorControlsProps) {
  const t = useTranslate();
  const { tool, prompt, strokes, pictures, index, errorText } = sending.state;
  const bounds = boundsOf(strokes);
  // Empty for every tool but "smart", as no other renders the field; hence the optional calls
  // below.
  const field = useRef<HTMLTextAreaElement>(null);
  const isBusy = isUnderWay(sending);
  useEffect(() => field.current?.focus(), []);
  // While it was switched off, somebody may have begun to write elsewhere.
  useEffect(() => {
    // Effects run after the page is updated, so the field is enabled again by now and can take the
    // focus. A disabled one couldn't.
    if (!isBusy && isKeyboardFree()) field.current?.focus();
  }, [isBusy]);
  return (
    <div className={styles.controls}>
      {errorText !== undefined && <ErrorCard errorText={errorText} />}
      {editTools[tool].needsMask && (
        <p className={styles.region}>
          {bounds ? t("imageEditor.region.selected", boundsInPercent(bounds)) : t("imageEditor.region.none")}
        </p>
      )}
      {tool === "smart" && (
        <Field label={t("imageEditor.prompt.label")}>
          <TextArea
            ref={field}
            rows={3}
            className={styles.prompt}
            placeholder={t("imageEditor.prompt.placeholder")}
            value={prompt}
            disabled={isBusy}
            onChange={(text) => dispatch({ type: "write", prompt: text })}
            onKeyDown={(event) => sendUnlessShift(event, sending.onSend)}
          />
        </Field>
      )}
      {pictures.length > 1 && (
        <PictureStrip
          pictures={pictures}
          index={index}
          onChoose={(next) => dispatch({ type: "show", index: next })}
        />
      )}
      {tool !== "inpaint" && <SendEditButton {...sending} />}
    </div>
  );
}
