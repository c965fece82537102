/*
 * Draws a favorite as a button with its thumbnail and a checkbox over the same file, and hands
 * each event to the caller together with that file. It keeps no state: the selection comes in
 * through `isSelected`.
 */
import type { KeyboardEvent } from "react";
import { Checkbox } from "#/pages/kit/fields/checkbox";
import type { FileEntry } from "../data/file-entry";
import styles from "./favorite-card.module.css";
import { type FavoritePreview, FavoriteThumbnail } from "./favorite-thumbnail";

interface FavoriteCardProps extends FavoritePreview {
  readonly cardLabel: string;
  readonly checkboxAriaLabel: string;
  readonly isSelected: boolean;
  readonly onCardClick: (file: FileEntry) => void;
  readonly onCardDoubleClick: (file: FileEntry) => void;
  readonly onCardKeyDown: (event: KeyboardEvent, file: FileEntry) => void;
  readonly onSelectionChange: (file: FileEntry) => void;
}

/** A file that its user needs often, by its look. @public */
export function FavoriteCard({ cardLabel, checkboxAriaLabel, isSelected, ...props }: FavoriteCardProps) {
  // What isn't taken out here goes on to the thumbnail, so a new field of `FavoritePreview` gets
  // there by itself.
  const { file, onCardClick, onCardDoubleClick, onCardKeyDown, onSelectionChange, ...preview } = props;
  // The checkbox stands beside the button, not in it, so ticking isn't also a click on the card. A
  // double click calls `onCardClick` twice before `onCardDoubleClick`.
  return (
    <div className={styles.card} data-selected={isSelected}>
      <button
        type="button"
        className={styles.preview}
        aria-label={cardLabel}
        onClick={() => onCardClick(file)}
        onDoubleClick={() => onCardDoubleClick(file)}
        onKeyDown={(event) => onCardKeyDown(event, file)}
      >
        <FavoriteThumbnail file={file} {...preview} />
      </button>
      <span className={styles.tick}>
        <Checkbox
          isLabelHidden
          label={checkboxAriaLabel}
          checked={isSelected}
          onChange={() => onSelectionChange(file)}
        />
      </span>
    </div>
  );
}
