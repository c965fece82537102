import type { ReactNode } from "react";
import { FileName } from "#/pages/kit/file-name";
import { useTranslate } from "#/pages/kit/use-translate";
import { fileCategories, fileCategoryOf } from "./file-category";
import { formatFileSize } from "./file-size";
import styles from "./file-card.module.css";

interface FileCardProps {
  readonly name: string;
  /** Where it lies, which tells more of it than some names. */
  readonly address?: string | undefined;
  /** In bytes, where it is known. */
  readonly size?: number | undefined;
  readonly onOpen?: (() => void) | undefined;
  /** Buttons for what else can be done with the file. */
  readonly children?: ReactNode;
}

/** A file by its name, with what one can do with it. */
export function FileCard({ name, address, size, onOpen, children }: FileCardProps) {
  const t = useTranslate();
  const category = fileCategoryOf(name, address);
  return (
    <div className={styles.card}>
      <button type="button" className={styles.file} disabled={!onOpen} onClick={onOpen}>
        <i className={fileCategories[category].icon} data-category={category} aria-hidden />
        <span className={styles.name}>
          <FileName name={name || t("chat.file-preview.unknown-file")} />
        </span>
        <span className={styles.about}>
          {t(`chat.file-preview.file-types.${category}`)}
          {size !== undefined && ` · ${formatFileSize(size)}`}
        </span>
      </button>
      {children}
    </div>
  );
}
