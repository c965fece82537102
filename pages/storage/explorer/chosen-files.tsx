/*
 * Sums up the chosen files and puts a row of icon buttons beside them. A single file is shown by
 * its name, several by their count, and none by no text at all. The buttons come from the actions
 * offered for this choice and store, without "open"; a click only reports the action, and the
 * caller carries it out.
 */
import { FileName } from "#/pages/kit/file-name";
import { IconButton } from "#/pages/kit/icon-button";
import { useTranslate } from "#/pages/kit/use-translate";
import type { FileEntry } from "../data/file-entry";
import type { ExplorerStore } from "./explorer-store";
import { type FileAction, fileActions, offeredActions } from "./file-actions";
import styles from "./chosen-files.module.css";

interface ChosenFilesProps {
  readonly store: ExplorerStore;
  readonly chosen: readonly FileEntry[];
  /**
   * Gets the action alone, so the caller must know which files are chosen.
   */
  readonly onAct: (action: FileAction) => void;
}

/** Tells what is chosen, with buttons for what the menu of the right button offers. */
export function ChosenFiles({ store, chosen, onAct }: ChosenFilesProps) {
  const t = useTranslate();
  // Undefined when nothing is chosen, which leaves out the text.
  const [first] = chosen;
  return (
    <div className={styles.chosen}>
      {first && (
        <span className={styles.text}>
          {chosen.length === 1 ? (
            <FileName name={first.fileName} />
          ) : (
            t("storage.preview-multiple-files", { count: chosen.length })
          )}
        </span>
      )}
      {offeredActions(chosen, store)
        .filter((action) => action !== "open")
        .map((action) => (
          <IconButton
            key={action}
            label={t(fileActions[action].label)}
            icon={fileActions[action].icon}
            tooltipSide="top"
            onClick={() => onAct(action)}
          />
        ))}
    </div>
  );
}
