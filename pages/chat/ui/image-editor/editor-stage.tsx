/*
 * Draws the current picture at the size given by the layout and puts on top what the tool needs: a
 * canvas for marks, or corners to drag the outpaint frame. Sizes come in through `layout`, while
 * marks and frame changes go back as events through `dispatch`. The inpaint prompt and the
 * progress notice lie beside the frame in the stage and share the same `sending`.
 */
import { type CSSProperties, type Dispatch, type Ref, useState } from "react";
import { useTranslate } from "#/pages/kit/use-translate";
import { PictureImage } from "#/pages/preview/pictures/picture-image";
import type { PictureLoading } from "#/pages/preview/pictures/picture-loading";
import { EditProgress } from "./edit-progress";
import { editTools } from "./edit-tools";
import { type EditorEvent, type EditorState, shownTurns } from "./editor-state";
import { FloatingPrompt } from "./floating-prompt";
import { FrameCorners } from "./frame-corners";
import { MaskCanvas } from "./mask-canvas";
import type { OutpaintLayout } from "./outpaint-frame";
import type { EditSending } from "./send-edit-button";
import { scaleSize, turnSize } from "./size";
import styles from "./editor-stage.module.css";

interface EditorStageProps {
  readonly state: EditorState;
  readonly dispatch: Dispatch<EditorEvent>;
  /**
   * On an error the frame is hidden and a notice takes its place.
   */
  readonly loading: PictureLoading;
  /** Absent until the sizes of picture and stage are known. */
  readonly layout: OutpaintLayout | undefined;
  /**
   * Both refs are handed in by the parent, which can thus reach the elements themselves.
   */
  readonly room: Ref<HTMLDivElement>;
  readonly image: Ref<HTMLImageElement>;
  readonly sending: EditSending;
}

/** The picture as large as there is room for it, with the marks or the frame that the tool needs. */
export function EditorStage(props: EditorStageProps) {
  const { state, dispatch, loading, layout, room, image, sending } = props;
  const t = useTranslate();
  // True while a stroke is being drawn, as the mask canvas reports. The floating prompt stays away
  // until the stroke is done.
  const [isDrawing, setDrawing] = useState(false);
  // Requires that `index` points to an existing picture; an empty list would fail at `picture.alt`
  // below.
  const picture = state.pictures[state.index]!;
  // Quarter turns: 1 becomes "0.25turn". The box is that of the turned picture, so `turnSize`
  // gives the image its unturned sides, which the rotation then brings back into the box's shape.
  const turns = shownTurns(state);
  // Without a layout all three are undefined and the frame is hidden, but the image element is
  // still rendered, so its ref is set before any size is known.
  const { frame, box, offset } = layout ? shownSizes(layout) : {};
  return (
    <div className={styles.stage}>
      <div ref={room} className={styles.room}>
        {loading.status === "error" && (
          <p role="alert" className={styles.failure}>
            <i className="i-hugeicons:image-not-found-01" aria-hidden />
            {t("chat.connectorAsyncAction.imageLoadFailed")}
          </p>
        )}
        <div
          className={styles.frame}
          data-outpaint={state.tool === "outpaint" || undefined}
          style={frame}
          hidden={!layout || loading.status === "error"}
        >
          <div className={styles.picture} style={{ ...box, ...offset } as CSSProperties}>
            <PictureImage
              ref={image}
              picture={loading}
              alt={picture.alt || t("imageEditor.previewAlt")}
              draggable={false}
              style={{ ...(box && turnSize(box, turns)), rotate: `${turns / 4}turn` }}
            />
            {box && editTools[state.tool].needsMask && (
              <MaskCanvas size={box} state={state} dispatch={dispatch} onDrawing={setDrawing} />
            )}
          </div>
          {layout && state.tool === "outpaint" && <FrameCorners layout={layout} dispatch={dispatch} />}
        </div>
      </div>
      {state.tool === "inpaint" && state.strokes.length > 0 && !isDrawing && (
        <FloatingPrompt dispatch={dispatch} {...sending} />
      )}
      <EditProgress {...sending} />
    </div>
  );
}

/**
 * Converts the layout's units into CSS pixels. All parts use the same scale, or the picture would
 * shift within its frame: an `x` offset of 40 at a scale of 0.5 moves it by 20px.
 */
function shownSizes({ picture, frame, offset, scale }: OutpaintLayout) {
  return {
    frame: scaleSize(frame, scale),
    box: scaleSize(picture, scale),
    offset: { translate: `${offset.x * scale}px ${offset.y * scale}px` },
  };
}
