import clsx from "clsx";
import { type CSSProperties, lazy, Suspense, useState } from "react";
import type { AttachmentRef } from "#/contracts/chat-data/part";
import { ContextMenu, ContextMenuTrigger } from "#/pages/kit/context-menu";
import { useTranslate } from "#/pages/kit/use-translate";
import { type Picture, toImageReference } from "./picture";
import { PictureButtons } from "./picture-buttons";
import { PictureFrame } from "./picture-frame";
import styles from "./picture-gallery.module.css";
import { arrangePictures } from "./picture-grid";
import { PictureMenu } from "./picture-menu";
import { usePictureLoading } from "./picture-loading";
import { type PictureActions, usePictureActions } from "./use-picture-actions";

const PictureViewer = lazy(() => import("./picture-viewer"));

/** Takes a picture over into what the user writes. */
interface PictureQuoting {
  readonly quote: (image: AttachmentRef) => void;
  /** Lays the picture on a drag that has begun. */
  readonly drag: (data: DataTransfer, image: AttachmentRef) => void;
}

interface PictureGalleryProps {
  readonly pictures: readonly Picture[];
  /** Small ones in a row, as files are shown; by default as large as they deserve. */
  readonly isStrip?: boolean;
  /** How many more are still to come. */
  readonly awaited?: number;
  readonly quoting?: PictureQuoting | undefined;
  /** By which scripts from outside find each picture. */
  readonly testId?: string | undefined;
}

/** One or more pictures, each with what one can do with it. A click shows them all, large. */
export function PictureGallery({
  pictures,
  isStrip = false,
  awaited = 0,
  quoting,
  testId,
}: PictureGalleryProps) {
  const actions = usePictureActions();
  const [open, setOpen] = useState<number>();
  const { shown, hiddenCount, aspectRatio } = arrangePictures(pictures);
  const layout = isStrip ? styles.strip : pictures.length + awaited === 1 ? styles.single : styles.grid;
  return (
    <div className={clsx(styles.gallery, layout)} style={{ "--grid-ratio": aspectRatio } as CSSProperties}>
      {shown.map((picture, index) => (
        <Tile
          key={index}
          picture={picture}
          hidden={index === shown.length - 1 ? hiddenCount : 0}
          actions={actions}
          quoting={quoting}
          testId={testId}
          onOpen={() => setOpen(index)}
        />
      ))}
      {Array.from({ length: awaited }, (_, index) => (
        <div
          key={`awaited ${index}`}
          className={clsx(styles.tile, styles.awaited)}
          data-slot-kind="pending"
          aria-busy
        >
          <i className="i-hugeicons:image-02" aria-hidden />
        </div>
      ))}
      {open !== undefined && (
        <Suspense>
          <PictureViewer
            pictures={pictures}
            index={open}
            actions={actions}
            onQuote={quoting && ((picture) => quoting.quote(toImageReference(picture)))}
            testId={testId}
            onIndex={setOpen}
            onClose={() => setOpen(undefined)}
          />
        </Suspense>
      )}
    </div>
  );
}

interface TileProps {
  readonly picture: Picture;
  /** How many more pictures this one stands for. */
  readonly hidden: number;
  readonly actions: PictureActions;
  readonly quoting: PictureQuoting | undefined;
  readonly testId: string | undefined;
  readonly onOpen: () => void;
}

function Tile({ picture, hidden, actions, quoting, testId, onOpen }: TileProps) {
  const t = useTranslate();
  const loading = usePictureLoading(picture.url);
  const { width, height } = loading.size ?? picture;
  const ownWidth = picture.width ?? width;
  const place = {
    "--ratio": width && height ? `${width} / ${height}` : undefined,
    "--own-width": ownWidth && `${ownWidth}px`,
  };
  const reference = toImageReference(picture);
  const quote = quoting && (() => quoting.quote(reference));
  return (
    <ContextMenu>
      <ContextMenuTrigger className={styles.tile} data-slot-kind="image" style={place as CSSProperties}>
        <PictureFrame
          picture={picture}
          loading={loading}
          testId={testId}
          onOpen={onOpen}
          onDragStart={quoting && (({ dataTransfer }) => quoting.drag(dataTransfer, reference))}
        />
        {hidden > 0 ? (
          <button type="button" className={styles.more} onClick={onOpen}>
            +{hidden}
            {picture.attachment && ` ${t("chat.images.more")}`}
          </button>
        ) : (
          <PictureButtons picture={picture} actions={actions} onQuote={quote} className={styles.buttons} />
        )}
      </ContextMenuTrigger>
      <PictureMenu picture={picture} actions={actions} onQuote={quote} />
    </ContextMenu>
  );
}
