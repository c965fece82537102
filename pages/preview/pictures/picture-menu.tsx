import { MenuContent, MenuItem } from "#/pages/kit/menu";
import { useTranslate } from "#/pages/kit/use-translate";
import type { Picture } from "./picture";
import type { PictureActions } from "./use-picture-actions";

interface PictureMenuProps {
  readonly picture: Picture;
  readonly actions: PictureActions;
  readonly onQuote?: (() => void) | undefined;
}

/** The menu of a picture, small or large. */
export function PictureMenu({ picture, actions, onQuote }: PictureMenuProps) {
  const t = useTranslate();
  const isBusy = Boolean(actions.running);
  const quote = onQuote && (
    <MenuItem onClick={onQuote}>
      <i className="i-hugeicons:quote-up" aria-hidden />
      {t("chat.connectorAsyncAction.quoteImage")}
    </MenuItem>
  );
  // What was sent is there to write about, what was made is there to be kept.
  const isSent = picture.attachment !== undefined;
  return (
    <MenuContent>
      {isSent && quote}
      <MenuItem disabled={isBusy} onClick={() => actions.run("copy", picture)}>
        <i className="i-hugeicons:copy-01" aria-hidden />
        {t("chat.connectorAsyncAction.copyImage")}
      </MenuItem>
      <MenuItem disabled={isBusy} onClick={() => actions.run("save", picture)}>
        <i className="i-hugeicons:download-04" aria-hidden />
        {t("chat.connectorAsyncAction.downloadImage")}
      </MenuItem>
      <MenuItem disabled={isBusy} onClick={() => actions.run("copy-link", picture)}>
        <i className="i-hugeicons:link-01" aria-hidden />
        {t("chat.connectorAsyncAction.copyImageUrl")}
      </MenuItem>
      {!isSent && quote}
    </MenuContent>
  );
}
