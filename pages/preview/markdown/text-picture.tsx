import { useState } from "react";
import type { Picture } from "../pictures/picture";
import { PictureGallery } from "../pictures/picture-gallery";
import { useSeenSize } from "../pictures/picture-size";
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
  const [size, seeSize] = useSeenSize(picture.url);
  const height = picture.height ?? size?.height;
  if (isInLink || (height ? height <= highestSign : isAmongWords)) {
    return <Sign picture={picture} onLoad={seeSize} />;
  }
  return (
    <div className={styles.picture} data-among-words={isAmongWords || undefined}>
      <PictureGallery pictures={[picture]} />
    </div>
  );
}

interface SignProps {
  readonly picture: Picture;
  readonly onLoad: (image: HTMLImageElement) => void;
}

function Sign({ picture: { url, alt, width, height }, onLoad }: SignProps) {
  const [failed, setFailed] = useState<string>();
  if (failed === url) {
    return (
      <span className={styles.lost}>
        <i className="i-hugeicons:image-not-found-01" aria-hidden />
        {alt}
      </span>
    );
  }
  return (
    <img
      className={styles.sign}
      src={url}
      alt={alt}
      width={width}
      height={height}
      onLoad={({ currentTarget }) => onLoad(currentTarget)}
      onError={() => setFailed(url)}
    />
  );
}
