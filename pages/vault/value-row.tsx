import { useState } from "react";
import { IconButton } from "#/pages/kit/icon-button";
import { useCopy } from "#/pages/kit/use-copy";
import { useTranslate } from "#/pages/kit/use-translate";
import styles from "./value-row.module.css";

interface ValueRowProps {
  readonly title: string;
  readonly value: string;
  /** It can be hidden. */
  readonly isSecret?: boolean;
  readonly isShownAtFirst?: boolean;
}

const longestTitle = 50;

/** One value of an item. A click on its title copies it, and one on a hidden value shows it. */
export function ValueRow({ title, value, isSecret = false, isShownAtFirst = !isSecret }: ValueRowProps) {
  const t = useTranslate();
  const copy = useCopy();
  const [isShown, setIsShown] = useState(isShownAtFirst);
  const shortTitle = title.length > longestTitle ? `${title.slice(0, longestTitle)}...` : title;
  const copyValue = () => void copy(value, `${t("vault.copy")} ${shortTitle}`);
  const toggle = () => setIsShown(!isShown);
  return (
    <li className={styles.row}>
      <div className={styles.text}>
        <div className={styles.title} title={title} onClick={copyValue}>
          {title}
        </div>
        <div
          className={styles.value}
          data-hidden={!isShown || undefined}
          onClick={isShown ? undefined : toggle}
        >
          {isShown ? value : "••••••••"}
        </div>
      </div>
      {isSecret && (
        <IconButton
          label={`${t(isShown ? "vault.hide" : "vault.show")} ${shortTitle}`}
          icon={isShown ? "i-codicon:eye-closed" : "i-codicon:eye"}
          tooltip={false}
          onClick={toggle}
        />
      )}
      <IconButton
        label={`${t("vault.copy")} ${shortTitle}`}
        icon="i-hugeicons:copy-01"
        tooltip={false}
        onClick={copyValue}
      />
    </li>
  );
}
