/*
 * Draws the pictures as a strip of small buttons and passes the position of the clicked one to
 * `onChoose`. It holds no selection of its own: `index` comes from the owner, marks the current
 * button and tells InSteps which item is needed.
 */
import { InSteps } from "#/pages/kit/in-steps";
import type { Picture } from "#/pages/preview/pictures/picture";
import { PictureImage } from "#/pages/preview/pictures/picture-image";
import { usePictureLoading } from "#/pages/preview/pictures/picture-loading";
import { imageIdentity } from "./editor-state";
import styles from "./picture-strip.module.css";

interface PictureStripProps {
  readonly pictures: readonly Picture[];
  /**
   * Counts from 0, while the alt text that stands in for a missing one counts from 1.
   */
  readonly index: number;
  readonly onChoose: (index: number) => void;
}

/** The pictures of the editor, small. */
export function PictureStrip({ pictures, index, onChoose }: PictureStripProps) {
  return (
    <div className={styles.strip}>
      <InSteps
        items={pictures}
        lines={0}
        needed={index}
        draw={(picture, position) => (
          <button
            key={imageIdentity(picture)}
            type="button"
            className={styles.picture}
            aria-current={position === index || undefined}
            onClick={() => onChoose(position)}
          >
            <StripPicture url={picture.url} alt={picture.alt || `${position + 1}`} />
          </button>
        )}
      />
    </div>
  );
}

/**
 * A component of its own, because a hook such as usePictureLoading can't be called in the `draw`
 * callback.
 */
function StripPicture({ url, alt }: { readonly url: string; readonly alt: string }) {
  return <PictureImage picture={usePictureLoading(url)} alt={alt} draggable={false} />;
}
