/*
 * Draws one picture of a gallery inside a context menu, with its place laid out from whatever size
 * is known so far. The sizes go to the stylesheet as custom properties. The actions come from the
 * caller and are shared by the buttons and the menu, while dragging is offered only where the
 * page's context provides it. A tile that stands for further pictures shows their number instead
 * of the buttons.
 */
import { type CSSProperties, use } from "react";
import { ContextMenu, ContextMenuTrigger } from "#/pages/kit/context-menu";
import { useTranslate } from "#/pages/kit/use-translate";
import { type Picture, toImageReference } from "./picture";
import { PictureButtons } from "./picture-buttons";
import { PictureFrame } from "./picture-frame";
import { usePictureLoading } from "./picture-loading";
import { PictureMenu } from "./picture-menu";
import { PictureOffersContext } from "./picture-offers";
import type { PictureActions } from "./use-picture-actions";
import styles from "./picture-gallery.module.css";

interface PictureTileProps {
  readonly picture: Picture;
  /** How many more pictures this one stands for. */
  readonly hidden: number;
  readonly actions: PictureActions;
  readonly testId: string | undefined;
  readonly placeTestId: string | undefined;
  readonly onOpen: () => void;
}

/** One picture of a gallery. */
export function PictureTile(props: PictureTileProps) {
  const { picture, hidden, actions, testId, placeTestId, onOpen } = props;
  const t = useTranslate();
  const { drag } = use(PictureOffersContext);
  const loading = usePictureLoading(picture.url);
  // The size found by loading goes before the one that came with the picture, which fills in as
  // long as there is none.
  const { width, height } = loading.size ?? picture;
  // Here the order is reversed: a picture said to be 800 wide that loads as 400 by 300 gets the
  // ratio 400 / 300, but 800px as its own width.
  const ownWidth = picture.width ?? width;
  // Without both a width and a height the ratio is undefined, and React then leaves the property
  // out.
  const place = {
    "--ratio": width && height ? `${width} / ${height}` : undefined,
    "--own-width": ownWidth && `${ownWidth}px`,
  };
  return (
    <ContextMenu>
      <ContextMenuTrigger
        className={styles.tile}
        data-testid={placeTestId}
        data-slot-kind="image"
        data-unsized={!picture.width || undefined}
        style={place as CSSProperties}
      >
        <PictureFrame
          picture={picture}
          loading={loading}
          testId={testId}
          onOpen={onOpen}
          onDragStart={drag && (({ dataTransfer }) => drag(dataTransfer, toImageReference(picture)))}
        />
        {hidden > 0 ? (
          <button type="button" className={styles.more} onClick={onOpen}>
            +{hidden}
            {picture.attachment && ` ${t("chat.images.more")}`}
          </button>
        ) : (
          <PictureButtons picture={picture} actions={actions} className={styles.buttons} />
        )}
      </ContextMenuTrigger>
      <PictureMenu picture={picture} actions={actions} />
    </ContextMenu>
  );
}
