import clsx from "clsx";
import { type CSSProperties, lazy, Suspense, useState } from "react";
import type { AttachmentRef } from "#/contracts/chat-data/part";
import { ContextMenu, ContextMenuTrigger } from "#/pages/kit/context-menu";
import { MenuContent, MenuItem } from "#/pages/kit/menu";
import { useTranslate } from "#/pages/kit/use-translate";
import { type Picture, toImageReference } from "./picture";
import { PictureButtons } from "./picture-buttons";
import { PictureFrame } from "./picture-frame";
import styles from "./picture-gallery.module.css";
import { arrangePictures } from "./picture-grid";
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
}

/** One or more pictures, each with what one can do with it. A click shows them all, large. */
export function PictureGallery({ pictures, isStrip = false, awaited = 0, quoting }: PictureGalleryProps) {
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
          onOpen={() => setOpen(index)}
        />
      ))}
      {Array.from({ length: awaited }, (_, index) => (
        <div
          key={`awaited ${index}`}
          className={clsx(styles.tile, styles.awaited)}
          data-slot-kind="pending"
          aria-busy
        />
      ))}
      {open !== undefined && (
        <Suspense>
          <PictureViewer
            pictures={pictures}
            index={open}
            actions={actions}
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
  readonly onOpen: () => void;
}

function Tile({ picture, hidden, actions, quoting, onOpen }: TileProps) {
  const t = useTranslate();
  const reference = toImageReference(picture);
  const { width, height } = picture;
  const place = {
    "--ratio": width && height ? `${width} / ${height}` : "4 / 3",
    "--own-width": width ? `${width}px` : "100%",
  };
  const item = (label: string, icon: string, onClick: () => void, disabled = Boolean(actions.running)) => (
    <MenuItem disabled={disabled} onClick={onClick}>
      <i className={icon} aria-hidden />
      {label}
    </MenuItem>
  );
  const quote =
    quoting &&
    item(
      t("chat.connectorAsyncAction.quoteImage"),
      "i-hugeicons:quote-up",
      () => quoting.quote(reference),
      false,
    );
  // What was sent is there to write about, what was made is there to be kept.
  const isSent = picture.attachment !== undefined;
  return (
    <ContextMenu>
      <ContextMenuTrigger className={styles.tile} data-slot-kind="image" style={place as CSSProperties}>
        <PictureFrame
          picture={picture}
          testId={isSent ? "inline-reference-image" : "connector-result-image"}
          onOpen={onOpen}
          onDragStart={quoting && (({ dataTransfer }) => quoting.drag(dataTransfer, reference))}
        />
        {hidden > 0 ? (
          <button type="button" className={styles.more} onClick={onOpen}>
            +{hidden}
            {isSent && ` ${t("chat.images.more")}`}
          </button>
        ) : (
          <PictureButtons
            picture={picture}
            actions={actions}
            onQuote={quoting && (() => quoting.quote(reference))}
            className={styles.buttons}
          />
        )}
      </ContextMenuTrigger>
      <MenuContent>
        {isSent && quote}
        {item(t("chat.connectorAsyncAction.copyImage"), "i-hugeicons:copy-01", () =>
          actions.run("copy", picture),
        )}
        {item(t("chat.connectorAsyncAction.downloadImage"), "i-hugeicons:download-04", () =>
          actions.run("save", picture),
        )}
        {item(t("chat.connectorAsyncAction.copyImageUrl"), "i-hugeicons:link-01", () =>
          actions.run("copy-link", picture),
        )}
        {!isSent && quote}
      </MenuContent>
    </ContextMenu>
  );
}
