import type { Picture } from "../pictures/picture";
import { PictureGallery } from "../pictures/picture-gallery";
import styles from "./text-picture.module.css";

/** A picture within a text, as large as the text has room for it. */
export function TextPicture({ picture }: { readonly picture: Picture }) {
  return (
    <div className={styles.picture}>
      <PictureGallery pictures={[picture]} />
    </div>
  );
}
