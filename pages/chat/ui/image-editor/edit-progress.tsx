/*
 * Shows a spinner with a line of text for the phase that an edit is in, and nothing unless one is
 * under way.
 */
import { useTranslate } from "#/pages/kit/use-translate";
import type { PageTextKey } from "#/texts/page-texts";
import type { EditPhase } from "./prepare-edit";
import { type EditSending, isUnderWay } from "./send-edit-button";
import styles from "./edit-progress.module.css";

/**
 * Typed over all phases, so a new one without a text fails to compile.
 */
const phaseTexts: Readonly<Record<EditPhase, PageTextKey>> = {
  compressing: "imageEditor.messages.compressingImage",
  uploading: "imageEditor.messages.uploadingImage",
  submitting: "imageEditor.messages.submittingRequest",
};

/** Covers the picture while it is being changed, and tells how far that is. */
export function EditProgress(sending: EditSending) {
  const t = useTranslate();
  // An edit under way without a phase is waiting for its result.
  const { phase } = sending;
  if (!isUnderWay(sending)) return null;
  return (
    <div role="status" className={styles.progress}>
      <i className="i-hugeicons:loading-03 is-spinning" aria-hidden />
      {t(phase ? phaseTexts[phase] : "imageEditor.messages.waitingForResult")}
    </div>
  );
}
