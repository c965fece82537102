import { IconButton } from "#/pages/kit/icon-button";
import { type FilePlace, useFileActions } from "./use-file-actions";

/** What one can do with a file, as buttons beside it. */
export function FileButtons(file: FilePlace) {
  return useFileActions(file)
    .filter(({ isOnlyInMenu }) => !isOnlyInMenu)
    .map(({ label, icon, isBusy, run }) => (
      <IconButton key={label} label={label} icon={icon} busy={isBusy} onClick={run} />
    ));
}
