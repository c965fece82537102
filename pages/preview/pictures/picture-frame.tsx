/*
 * Draws one of two things by the status of a PictureLoading that its caller holds: a notice of the
 * failure, or a button with the picture in it. It keeps no state of its own, so a retry in the
 * loading brings the button back by itself.
 */
import type { DragEvent } from "react";
import { openInNewTab } from "#/pages/client/open-in-new-tab";
import { Button } from "#/pages/kit/button";
import { useTranslate } from "#/pages/kit/use-translate";
import type { Picture } from "./picture";
import { PictureImage } from "./picture-image";
import type { PictureLoading } from "./picture-loading";
import styles from "./picture-frame.module.css";

interface PictureFrameProps {
  readonly picture: Picture;
  readonly loading: PictureLoading;
  /** By which scripts from outside find it. */
  readonly testId: string | undefined;
  readonly onOpen: () => void;
  /**
   * Without it the image can't be dragged at all.
   */
  readonly onDragStart?: ((event: DragEvent) => void) | undefined;
}

/** A picture in a place that is there before it. */
export function PictureFrame({
  picture: { url, alt },
  loading,
  testId,
  onOpen,
  onDragStart,
}: PictureFrameProps) {
  const t = useTranslate();
  const { status, isTooLarge } = loading;
  // A failed picture can't be opened, so this is a span. It may therefore hold a button of its
  // own, which HTML forbids inside another button.
  if (status === "error") {
    return (
      <span role="alert" className={styles.failure} data-testid={testId} data-status={status} title={alt}>
        <i className="i-hugeicons:image-not-found-01" aria-hidden />
        {t(isTooLarge ? "preview.picture-too-large" : "chat.connectorAsyncAction.imageLoadFailed")}
        {isTooLarge && (
          <Button small onClick={() => openInNewTab(url)}>
            {t("chat.iframe.open-new-window")}
          </Button>
        )}
      </span>
    );
  }
  // The image is mounted while the status is still loading, since its own load event is what moves
  // the status on.
  return (
    <button
      type="button"
      className={styles.frame}
      data-testid={testId}
      data-status={status}
      aria-label={alt || t("chat.connectorAsyncAction.previewImage")}
      onClick={onOpen}
    >
      {status === "loading" && (
        <i className="i-hugeicons:image-02" data-testid={testId && `${testId}-loading`} aria-hidden />
      )}
      <PictureImage
        picture={loading}
        decoding="async"
        draggable={Boolean(onDragStart)}
        onDragStart={onDragStart}
      />
    </button>
  );
}
