/*
 * Shows one gallery item as a clickable card: its picture, or an icon in its place, then an
 * excerpt of the prompt and badges for model and views. Title, prompt and model come from the
 * feed, so each passes through `shownLine` before it is displayed.
 */
import { shownLine } from "#/base/foreign-text/shown-line";
import { Badge } from "#/pages/kit/badge";
import { useTranslate } from "#/pages/kit/use-translate";
import type { GalleryItem } from "../../data/prompt-gallery";
import { Cover } from "../cards/cover";
import { PictureCard } from "../cards/picture-card";
import styles from "./gallery-card.module.css";

/** Three lines hold less. */
const longestExcerpt = 300;

interface GalleryCardProps {
  readonly item: GalleryItem;
  readonly onChoose: () => void;
}

export function GalleryCard({ item, onChoose }: GalleryCardProps) {
  const t = useTranslate();
  // `model` and `views` may be missing. An empty model gets no badge, whereas a count of 0 views
  // does, since only `undefined` is left out.
  const { id, prompt, thumbUrl, model, views } = item;
  const title = shownLine(item.title);
  return (
    <PictureCard
      data-prompt-gallery-item={id}
      aria-label={`${t("chat.welcome.use-prompt")}: ${title}`}
      title={title}
      onClick={onChoose}
      picture={
        <Cover url={thumbUrl} alt={title} className={styles.picture}>
          <div className={styles.picture}>
            <i className="i-hugeicons:image-02" aria-hidden />
          </div>
        </Cover>
      }
    >
      <p className={styles.prompt}>{shownLine(prompt.slice(0, longestExcerpt))}</p>
      <div className={styles.marks}>
        {model && <Badge variant="secondary">{shownLine(model)}</Badge>}
        {views !== undefined && (
          <Badge variant="outline">{t("chat.welcome.prompt-views", { count: views, "@": views })}</Badge>
        )}
      </div>
    </PictureCard>
  );
}
