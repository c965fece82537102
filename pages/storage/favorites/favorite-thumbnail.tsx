/*
 * Picks one of three looks for a file, in a fixed order: picture, then text, then an icon. Each
 * look names itself in `data-preview-state`.
 */
import { formatFileSize } from "#/pages/preview/files/file-size";
import type { FileEntry } from "../data/file-entry";
import { fileIconOf } from "../explorer/file-icon";
import styles from "./favorite-thumbnail.module.css";
import { summarizeTextCard } from "./summarize-text-card";

export interface FavoritePreview {
  readonly file: FileEntry;
  /**
   * Matters only when there is neither picture nor text; "loaded" and "failed" then look the same
   * as no state at all.
   */
  readonly previewLoadState?: "loading" | "loaded" | "failed";
  /** The address of a picture. */
  readonly previewUrl?: string | undefined;
  /** How a text begins. */
  readonly textSnippet?: string | undefined;
}

/** The look of a file: its picture, how it begins, or else what kind it is of. */
export function FavoriteThumbnail({ file, previewLoadState, previewUrl, textSnippet }: FavoritePreview) {
  const { fileName, fileSize = 0 } = file;
  if (previewUrl) {
    return (
      <img
        data-preview-state="ready"
        className={styles.picture}
        src={previewUrl}
        alt={fileName}
        loading="lazy"
        draggable={false}
      />
    );
  }
  // An empty snippet counts as none and falls through to the icon.
  if (textSnippet) {
    // The title loses its last extension only: "notes.tar.gz" becomes "notes.tar", while ".env"
    // stays whole because the pattern needs a character before the dot.
    return (
      <span data-preview-state="text" className={styles.text}>
        <strong>{fileName.replace(/(?<=.)\.[^.]*$/, "")}</strong>
        <small>{formatFileSize(fileSize)}</small>
        <span className={styles.snippet}>{summarizeTextCard(textSnippet)}</span>
      </span>
    );
  }
  const isLoading = previewLoadState === "loading";
  return (
    <span data-preview-state={isLoading ? "loading" : "fallback"} className={styles.sign}>
      <i className={isLoading ? "i-hugeicons:loading-03 is-spinning" : fileIconOf(file)} aria-hidden />
    </span>
  );
}
