/*
 * Draws a row of icon buttons for the actions that are possible, and hands each click with its
 * picture to the shared PictureActions. That object also tells what is running, from which come
 * the busy mark and the percentage.
 */
import clsx from "clsx";
import { IconButton } from "#/pages/kit/icon-button";
import { useTranslate } from "#/pages/kit/use-translate";
import type { Picture } from "./picture";
import { type PictureAction, type PictureActions, pictureActions } from "./use-picture-actions";
import styles from "./picture-buttons.module.css";

interface PictureButtonsProps {
  readonly picture: Picture;
  readonly actions: PictureActions;
  readonly className?: string | undefined;
}

/**
 * The buttons stand in this order, less those that actions.can refuses.
 */
const shown: readonly PictureAction[] = ["edit", "quote", "copy", "save"];

/** What one can do with a picture, over it. */
export function PictureButtons({ picture, actions, className }: PictureButtonsProps) {
  const t = useTranslate();
  // Matched by url, so only the picture at work shows progress. The buttons are disabled by
  // actions.running itself, so one running action blocks those of the other pictures, too.
  const running = actions.running?.url === picture.url ? actions.running : undefined;
  return (
    <div className={clsx(styles.buttons, className)} data-busy={running?.action === "save" || undefined}>
      {shown.filter(actions.can).map((action) => (
        <IconButton
          key={action}
          data-action={action}
          label={t(pictureActions[action].label)}
          icon={pictureActions[action].icon}
          busy={running?.action === action}
          disabled={Boolean(actions.running)}
          onClick={() => actions.run(action, picture)}
        />
      ))}
      {running?.percent !== undefined && <span className={styles.percent}>{running.percent}%</span>}
    </div>
  );
}
