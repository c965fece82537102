import type { Picture } from "../pictures/picture";
import { PictureGallery } from "../pictures/picture-gallery";
import { PictureImage } from "../pictures/picture-image";
import { type PictureLoading, usePictureLoading } from "../pictures/picture-loading";
import styles from "./text-picture.module.css";

interface TextPictureProps {
  readonly picture: Picture;
  /** Words stand beside it. */
  readonly isAmongWords?: boolean;
  /** A click on it belongs to the link around it. */
  readonly isInLink?: boolean;
}

/** Up to this height a picture is a sign among the words, such as a badge. */
const highestSign = 48;

/** A picture within a text, as large as the text has room for it. */
export function TextPicture({ picture, isAmongWords = false, isInLink = false }: TextPictureProps) {
  const loading = usePictureLoading(picture.url);
  const height = picture.height ?? loading.size?.height;
  if (isInLink || (height ? height <= highestSign : isAmongWords)) {
    return <Sign picture={picture} loading={loading} />;
  }
  return (
    <div className={styles.picture} data-among-words={isAmongWords || undefined}>
      <PictureGallery pictures={[picture]} />
    </div>
  );
}

interface SignProps {
  readonly picture: Picture;
  readonly loading: PictureLoading;
}

function Sign({ picture: { alt, width, height }, loading }: SignProps) {
  if (loading.status === "error") {
    return (
      <span className={styles.lost}>
        <i className="i-hugeicons:image-not-found-01" aria-hidden />
        {alt}
      </span>
    );
  }
  return (
    <PictureImage
      picture={loading}
      className={styles.sign}
      alt={alt}
      width={width}
      height={height}
      decoding="async"
    />
  );
}
