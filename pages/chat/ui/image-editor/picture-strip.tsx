import type { Picture } from "#/pages/preview/pictures/picture";
import { imageIdentity } from "./editor-state";
import styles from "./picture-strip.module.css";

interface PictureStripProps {
  readonly pictures: readonly Picture[];
  readonly index: number;
  readonly onChoose: (index: number) => void;
}

/** The pictures of the editor, small. */
export function PictureStrip({ pictures, index, onChoose }: PictureStripProps) {
  return (
    <div className={styles.strip}>
      {pictures.map((picture, position) => (
        <button
          key={imageIdentity(picture)}
          type="button"
          className={styles.picture}
          aria-current={position === index || undefined}
          onClick={() => onChoose(position)}
        >
          <img src={picture.url} alt={picture.alt || `${position + 1}`} draggable={false} />
        </button>
      ))}
    </div>
  );
}
