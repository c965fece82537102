/*
 * Shows one picture of a list in a modal and lets the user zoom, turn and leaf by buttons, keys,
 * wheel and drag. The view lives here and is passed down to the stage, whose gestures return new
 * ones through setView; the index belongs to the parent, which is asked to change it through
 * onIndex. Leafing sets the view back, so zoom and turns don't carry over to the next picture.
 * Actions pass through a wrapper that closes the viewer for some of them.
 */
import { type KeyboardEvent, useState } from "react";
import { ContextMenu, ContextMenuTrigger } from "#/pages/kit/context-menu";
import { IconButton } from "#/pages/kit/icon-button";
import { Modal } from "#/pages/kit/modal";
import { useLanguage, useTranslate } from "#/pages/kit/use-translate";
import texts from "#/texts/source/tables/picture-viewer";
import { tableTranslate } from "#/texts/table-translate";
import { ComingPicture } from "./coming-picture";
import type { Picture } from "./picture";
import { PictureButtons } from "./picture-buttons";
import { PictureMenu } from "./picture-menu";
import { PictureStage } from "./picture-stage";
import { wholePicture, zoomPicture } from "./picture-view";
import type { PictureActions } from "./use-picture-actions";
import styles from "./picture-viewer.module.css";

interface PictureViewerProps {
  readonly pictures: readonly Picture[];
  /**
   * Must point at one of the pictures: with an empty list or an index past the end, drawing fails
   * at the address of the missing picture.
   */
  readonly index: number;
  readonly actions: PictureActions;
  /** By which scripts from outside find the picture that it was opened from. */
  readonly testId?: string | undefined;
  readonly onIndex: (index: number) => void;
  readonly onClose: () => void;
}

/**
 * Zooming out uses the inverse, so one step back undoes one step in. From 1, seven steps reach
 * about 17 and the eighth is cut off at the largest scale, 20.
 */
const zoomStep = 1.5;

/** A gallery may hold thousands. */
const farthestLoaded = 20;

/** Pictures as large as the window, to zoom, turn and leaf through. */
export function PictureViewer({
  pictures,
  index,
  actions: offered,
  testId,
  onIndex,
  onClose,
}: PictureViewerProps) {
  const t = useTranslate();
  const words = tableTranslate(texts, useLanguage());
  const [view, setView] = useState(wholePicture);
  const picture = pictures[index]!;

  // Past either end there is no picture, and the call does nothing. The arrow keys rely on this
  // check, as they have no disabled state like the buttons.
  function leaf(step: number): void {
    if (!pictures[index + step]) return;
    setView(wholePicture);
    onIndex(index + step);
  }
  // Without a point, zoomPicture keeps the middle of the stage in place. Back at scale 1 it also
  // centres the picture but leaves its turns.
  const zoom = (factor: number) => setView(zoomPicture(view, factor));
  // The count isn't brought back into 0 to 3: a fourth turn to the right gives 4, a full turn,
  // where 0 would be a jump back by three quarters. To the left it goes below zero.
  const turn = (quarters: number) => setView({ ...view, turns: view.turns + quarters });

  // What can be done and what is running are taken over as offered; only the start of an action
  // differs.
  const actions: PictureActions = {
    ...offered,
    // Quoting and editing go on elsewhere in the page, so the modal closes before they begin.
    // Copying and saving leave it open.
    run(action, chosen) {
      if (action === "quote" || action === "edit") onClose();
      offered.run(action, chosen);
    },
  };

  // The equals sign counts as well, because on many keyboards it shares a key with plus and comes
  // without Shift.
  function handleKey({ key }: KeyboardEvent): void {
    if (key === "ArrowLeft") leaf(-1);
    else if (key === "ArrowRight") leaf(1);
    else if (key === "+" || key === "=") zoom(zoomStep);
    else if (key === "-") zoom(1 / zoomStep);
  }

  // The sign of the step chooses the arrow, and the same lookup as in leaf disables the button at
  // the ends of the list.
  const step = (label: "previous" | "next", by: number) => (
    <IconButton
      className={styles[label]}
      label={words(label)}
      icon={by < 0 ? "i-hugeicons:arrow-left-01" : "i-hugeicons:arrow-right-01"}
      tooltip={false}
      disabled={!pictures[index + by]}
      onClick={() => leaf(by)}
    />
  );
  // The stage is keyed by address, so a picture with another address gets a new stage. Up to 41
  // pictures are loaded around the index, 20 on each side and the current one; at index 0 these
  // are positions 0 to 20.
  return (
    <Modal className={styles.viewer} aria-label={words("viewer")} onClose={onClose} onKeyDown={handleKey}>
      <ContextMenu>
        <ContextMenuTrigger>
          <PictureStage key={picture.url} picture={picture} view={view} onView={setView} onLeave={onClose} />
        </ContextMenuTrigger>
        <PictureMenu picture={picture} actions={actions} />
      </ContextMenu>
      {/* Loaded beforehand, so that leafing shows each at once. */}
      {pictures.map(
        ({ url }, position) =>
          Math.abs(position - index) <= farthestLoaded && (
            <ComingPicture key={position} url={url} testId={testId && `${testId}-preview`} />
          ),
      )}
      <IconButton
        className={styles.close}
        label={t("close")}
        icon="i-hugeicons:cancel-01"
        tooltip={false}
        onClick={onClose}
      />
      {pictures.length > 1 && (
        <>
          {step("previous", -1)}
          {step("next", 1)}
        </>
      )}
      <div className={styles.actions}>
        {pictures.length > 1 && (
          <span className={styles.count}>
            {index + 1} / {pictures.length}
          </span>
        )}
        <IconButton
          label={words("zoomOut")}
          icon="i-hugeicons:zoom-out"
          tooltipSide="top"
          disabled={view.scale === 1}
          onClick={() => zoom(1 / zoomStep)}
        />
        <IconButton
          label={words("zoomIn")}
          icon="i-hugeicons:zoom-in"
          tooltipSide="top"
          onClick={() => zoom(zoomStep)}
        />
        <IconButton
          label={words("turnLeft")}
          icon="i-hugeicons:rotate-ccw"
          tooltipSide="top"
          onClick={() => turn(-1)}
        />
        <IconButton
          label={words("turnRight")}
          icon="i-hugeicons:rotate-cw"
          tooltipSide="top"
          onClick={() => turn(1)}
        />
        <PictureButtons picture={picture} actions={actions} className={styles.offered} />
      </div>
    </Modal>
  );
}
