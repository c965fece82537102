/*
 * Draws a user's message: its inline images as a strip, then its text, folded if it is long.
 * classifyLongText decides the mode and the shortened text, and a single open state serves both
 * long modes. In "collapsible" it unfolds the text in place; in "preview" it opens the dialog
 * while the text behind stays folded.
 */
import { useState } from "react";
import { lazyView } from "#/pages/kit/lazy-module";
import { useTranslate } from "#/pages/kit/use-translate";
import { pictureOf } from "#/pages/preview/pictures/picture";
import { PictureGallery } from "#/pages/preview/pictures/picture-gallery";
import type { UserTextBubble } from "./bubble";
import { classifyLongText } from "./long-text";
import { MarkedText } from "./marked-text";
import styles from "./user-text.module.css";

const FullTextDialog = lazyView(async () => (await import("./full-text-dialog")).FullTextDialog);

/** What the user has written. A long text is folded; a very long one has a dialog of its own. */
export function UserText({ bubble: { text, images } }: { readonly bubble: UserTextBubble }) {
  // A normal text is drawn from the preview as well and has no button for more, so the preview
  // must then hold the whole text.
  const { mode, preview } = classifyLongText(text);
  const [isOpen, setOpen] = useState(false);
  const isExpanded = isOpen && mode === "collapsible";
  // A normal text counts as not folded, which is why data-expanded is true for it even though
  // nothing was opened.
  const isFolded = mode !== "normal" && !isExpanded;
  return (
    <div className={styles.message}>
      {images.length > 0 && (
        <PictureGallery pictures={images.map(pictureOf)} isStrip testId="inline-reference-image" />
      )}
      <div className={styles.text} data-long-text-mode={mode} data-expanded={!isFolded}>
        <div className={isFolded ? styles.folded : undefined}>
          <MarkedText content={isExpanded ? text : preview} showsMarkup />
        </div>
        {mode !== "normal" && <FoldButton isExpanded={isExpanded} onClick={() => setOpen(!isOpen)} />}
      </div>
      {isOpen && mode === "preview" && <FullTextDialog text={text} onClose={() => setOpen(false)} />}
    </div>
  );
}

/**
 * For a "preview" text isExpanded stays false, so the button goes on offering more while the
 * dialog is open.
 */
function FoldButton({ isExpanded, onClick }: { readonly isExpanded: boolean; readonly onClick: () => void }) {
  const t = useTranslate();
  return (
    <button type="button" className={styles.fold} aria-expanded={isExpanded} onClick={onClick}>
      {t(isExpanded ? "showLess" : "showMore")}
      <i className={isExpanded ? "i-hugeicons:arrow-up-01" : "i-hugeicons:arrow-down-01"} aria-hidden />
    </button>
  );
}
