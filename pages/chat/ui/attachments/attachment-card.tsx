import clsx from "clsx";
import type { ReactNode } from "react";
import { FileName } from "#/pages/kit/file-name";
import { IconButton } from "#/pages/kit/icon-button";
import { useTranslate } from "#/pages/kit/use-translate";
import styles from "./attachment-card.module.css";

interface AttachmentCardProps {
  readonly name: string;
  /** An image of the file, over the sign for any file. */
  readonly picture?: ReactNode;
  /** What is going on with it. */
  readonly note?: ReactNode;
  /** How much of it is uploaded, while it is. */
  readonly percent?: number | undefined;
  readonly hasFailed?: boolean;
  readonly onRemove: () => void;
}

/** One file in the sender. */
export function AttachmentCard(props: AttachmentCardProps) {
  const { name, picture, note, percent, hasFailed, onRemove } = props;
  const t = useTranslate();
  return (
    <li className={clsx(styles.card, hasFailed && styles.failed)}>
      <span className={styles.picture}>
        <i className="i-hugeicons:file-02" aria-hidden />
        {picture}
      </span>
      <div className={styles.about}>
        <FileName name={name} />
        {note && <div className={styles.note}>{note}</div>}
      </div>
      {percent !== undefined && (
        <progress className={styles.progress} value={percent} max={100} aria-label={name} />
      )}
      <IconButton
        className={styles.remove}
        label={t("chat.sender.remove-attachment", { name })}
        icon="i-hugeicons:cancel-01"
        tooltip={false}
        onClick={onRemove}
      />
    </li>
  );
}
