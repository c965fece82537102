/*
 * Shows the name of a mask tool, a slider for its brush, and buttons to undo, redo and clear.
 * Strokes move between two lists in the editor's state, and the lengths of these lists decide
 * which buttons can be pressed.
 */
import type { Dispatch } from "react";
import { IconButton } from "#/pages/kit/icon-button";
import { useTranslate } from "#/pages/kit/use-translate";
import { editTools } from "./edit-tools";
import type { EditorEvent, EditorState } from "./editor-state";
import styles from "./editor-toolbar.module.css";

interface MaskToolsProps {
  readonly state: EditorState;
  readonly dispatch: Dispatch<EditorEvent>;
}

/** The brush that marks what may change, and the ways back. */
export function MaskTools({ state, dispatch }: MaskToolsProps) {
  const t = useTranslate();
  // After the only stroke is undone, strokes is empty and undone has 1, so clear can still be
  // pressed and then drops what redo would bring back. The brush size holds for strokes begun
  // later, as each stroke keeps the size it began with.
  const { tool, brushSize, strokes, undone } = state;
  return (
    <>
      <span className={styles.name}>{t(editTools[tool].label)}</span>
      <label className={styles.brush}>
        <input
          type="range"
          aria-label={t("imageEditor.brush")}
          min={16}
          max={180}
          value={brushSize}
          onChange={({ currentTarget }) =>
            dispatch({ type: "choose-brush", size: currentTarget.valueAsNumber })
          }
        />
      </label>
      <IconButton
        label={t("imageEditor.toolbar.undo")}
        icon="i-hugeicons:undo"
        disabled={strokes.length === 0}
        onClick={() => dispatch({ type: "undo" })}
      />
      <IconButton
        label={t("imageEditor.toolbar.redo")}
        icon="i-hugeicons:redo"
        disabled={undone.length === 0}
        onClick={() => dispatch({ type: "redo" })}
      />
      <IconButton
        label={t("imageEditor.toolbar.clear")}
        icon="i-hugeicons:delete-02"
        disabled={strokes.length + undone.length === 0}
        onClick={() => dispatch({ type: "clear" })}
      />
    </>
  );
}
