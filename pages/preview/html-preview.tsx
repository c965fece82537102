/*
 * Draws a whole foreign document in a frame under a translated title. The wrapper carries the kind
 * of its place in `data-place`, by which styles can tell the places apart.
 */
import { ForeignFrame } from "#/pages/kit/foreign-frame";
import { useTranslate } from "#/pages/kit/use-translate";
import styles from "./html-preview.module.css";
import type { PreviewPlace } from "./preview-kind";

interface HtmlPreviewProps {
  /** A whole document, from anybody. */
  readonly html: string;
  readonly place: PreviewPlace;
}

export function HtmlPreview({ html, place }: HtmlPreviewProps) {
  const t = useTranslate();
  return (
    <div className={styles.frame} data-place={place.kind}>
      <ForeignFrame html={html} title={t("chat.iframe.header-title")} />
    </div>
  );
}
