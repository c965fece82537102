import { MenuContent, MenuItem } from "#/pages/kit/menu";
import { useTranslate } from "#/pages/kit/use-translate";
import type { Picture } from "./picture";
import { type PictureAction, type PictureActions, pictureActions } from "./use-picture-actions";

interface PictureMenuProps {
  readonly picture: Picture;
  readonly actions: PictureActions;
}

// What was sent is there to write about, what was made is there to be kept.
const ofSent: readonly PictureAction[] = ["quote", "copy", "save", "copy-link", "edit"];
const ofMade: readonly PictureAction[] = ["copy", "save", "copy-link", "quote", "edit"];

/** The menu of a picture, small or large. */
export function PictureMenu({ picture, actions }: PictureMenuProps) {
  const t = useTranslate();
  return (
    <MenuContent>
      {(picture.attachment ? ofSent : ofMade).filter(actions.can).map((action) => (
        <MenuItem
          key={action}
          disabled={Boolean(actions.running)}
          onClick={() => actions.run(action, picture)}
        >
          <i className={pictureActions[action].icon} aria-hidden />
          {t(pictureActions[action].label)}
        </MenuItem>
      ))}
    </MenuContent>
  );
}
