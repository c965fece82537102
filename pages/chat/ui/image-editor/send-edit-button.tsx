import { Button } from "#/pages/kit/button";
import { useTranslate } from "#/pages/kit/use-translate";
import { editTools } from "./edit-tools";
import { type EditorState, missingForEdit } from "./editor-state";
import type { EditPhase } from "./prepare-edit";

/** How it stands with what the user wants to have changed. */
export interface EditSending {
  readonly state: EditorState;
  /** Absent while nothing is being sent. */
  readonly phase: EditPhase | undefined;
  readonly onSend: () => void;
}

/** The edit is being sent, or its answer is awaited. */
export function isUnderWay({ state, phase }: EditSending): boolean {
  return phase !== undefined || state.awaited !== undefined;
}

export function SendEditButton(sending: EditSending) {
  const t = useTranslate();
  const { state, onSend } = sending;
  return (
    <Button
      variant="primary"
      busy={isUnderWay(sending)}
      disabled={missingForEdit(state) !== undefined || state.awaited !== undefined}
      onClick={onSend}
    >
      {t(editTools[state.tool].submit)}
    </Button>
  );
}
