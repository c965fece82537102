/*
 * Shows the row of tools until the chosen tool has settings of its own, and then those settings
 * with a way back. The component holds no state: what it shows follows from the editor's state,
 * and clicks go out as events or, for saving and closing, to the parent's callbacks.
 */
import type { Dispatch, ReactNode } from "react";
import { ColumnBar } from "#/pages/kit/column-bar";
import { Choice } from "#/pages/kit/fields/choice";
import { IconButton } from "#/pages/kit/icon-button";
import { useTranslate } from "#/pages/kit/use-translate";
import { editTools, type ImageEditTool } from "./edit-tools";
import type { EditorEvent, EditorState } from "./editor-state";
import { MaskTools } from "./mask-tools";
import { type OutpaintRatio, outpaintRatios } from "./outpaint-frame";
import { ToolRow } from "./tool-row";
import styles from "./editor-toolbar.module.css";

interface EditorToolbarProps {
  readonly state: EditorState;
  readonly dispatch: Dispatch<EditorEvent>;
  readonly tools: readonly ImageEditTool[];
  readonly onSave: () => void;
  readonly onClose: () => void;
}

/** The tools at the left, or what the chosen one can be told; what one can do with any picture at the right. */
export function EditorToolbar({ state, dispatch, tools, onSave, onClose }: EditorToolbarProps) {
  const t = useTranslate();
  const { tool, outpaint } = state;
  // Stays undefined for a tool that has nothing to set, which is what brings up the row of tools
  // below.
  let content: ReactNode;
  if (tool === "outpaint") {
    // Object.keys is typed as plain strings, hence the cast. The word for origin has to be
    // translated, while a ratio such as 16:9 is its own label.
    const ratios = (Object.keys(outpaintRatios) as OutpaintRatio[]).map((value) => ({
      value,
      label: value === "origin" ? t("imageEditor.outpaint.ratios.origin") : value,
    }));
    // The reducer replaces the whole choice with the bare ratio, so a frame that was dragged
    // before is lost.
    const choose = (ratio: OutpaintRatio) => dispatch({ type: "choose-ratio", ratio });
    content = (
      <Choice
        aria-label={t("imageEditor.tools.outpaint")}
        value={outpaint.ratio}
        options={ratios}
        onChange={choose}
      />
    );
  } else if (editTools[tool].needsMask) {
    content = <MaskTools state={state} dispatch={dispatch} />;
  }
  // The way back chooses smart, the tool an untouched picture starts with, and leaves strokes and
  // ratio in the state. Turns are sent as differences: -1 from 0 is kept as 3. The reducer turns
  // the strokes along with the picture and drops a dragged frame, but not its ratio.
  return (
    <ColumnBar>
      {content ? (
        <div className={styles.tools}>
          <IconButton
            label={t("imageEditor.outpaint.back")}
            icon="i-hugeicons:arrow-left-01"
            onClick={() => dispatch({ type: "choose-tool", tool: "smart" })}
          />
          {content}
        </div>
      ) : (
        <ToolRow
          tools={tools}
          chosen={tool}
          onChoose={(next) => dispatch({ type: "choose-tool", tool: next })}
        />
      )}
      <div className={styles.actions}>
        <IconButton
          label={t("imageEditor.toolbar.rotateLeft")}
          icon="i-hugeicons:rotate-ccw"
          onClick={() => dispatch({ type: "turn", quarters: -1 })}
        />
        <IconButton
          label={t("imageEditor.toolbar.rotateRight")}
          icon="i-hugeicons:rotate-cw"
          onClick={() => dispatch({ type: "turn", quarters: 1 })}
        />
        <IconButton
          label={t("imageEditor.toolbar.download")}
          icon="i-hugeicons:download-04"
          onClick={onSave}
        />
        <span className={styles.divider} />
        <IconButton
          label={t("imageEditor.toolbar.backToChat")}
          icon="i-hugeicons:cancel-01"
          tooltipAlign="end"
          onClick={onClose}
        />
      </div>
    </ColumnBar>
  );
}
