import clsx from "clsx";
import { IconButton } from "#/pages/kit/icon-button";
import { useTranslate } from "#/pages/kit/use-translate";
import type { Picture } from "./picture";
import styles from "./picture-buttons.module.css";
import type { PictureActions } from "./use-picture-actions";

interface PictureButtonsProps {
  readonly picture: Picture;
  readonly actions: PictureActions;
  readonly onQuote?: (() => void) | undefined;
  readonly className?: string | undefined;
}

/** What one can do with a picture, over it. */
export function PictureButtons({ picture, actions, onQuote, className }: PictureButtonsProps) {
  const t = useTranslate();
  const running = actions.running?.url === picture.url ? actions.running : undefined;
  const isSaving = running?.action === "save";
  return (
    <div className={clsx(styles.buttons, className)} data-busy={isSaving || undefined}>
      {onQuote && (
        <IconButton
          label={t("chat.connectorAsyncAction.quoteImage")}
          icon="i-hugeicons:quote-up"
          onClick={onQuote}
        />
      )}
      <IconButton
        label={t("chat.connectorAsyncAction.copyImage")}
        icon="i-hugeicons:copy-01"
        busy={running?.action === "copy"}
        disabled={Boolean(actions.running)}
        onClick={() => actions.run("copy", picture)}
      />
      <IconButton
        label={t("chat.connectorAsyncAction.downloadImage")}
        icon="i-hugeicons:download-04"
        busy={isSaving}
        disabled={Boolean(actions.running)}
        onClick={() => actions.run("save", picture)}
      />
      {isSaving && running.percent !== undefined && (
        <span className={styles.percent}>{running.percent}%</span>
      )}
    </div>
  );
}
