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
  /** What is said once it has been copied, in place of its title. */
  readonly copied?: string;
}

const longestTitle = 50;

/** One value of an item. A click on its title copies it, and one on a hidden value shows it. */
export function ValueRow(props: ValueRowProps) {
  const { title, value, isSecret = false, isShownAtFirst = !isSecret } = props;
  const t = useTranslate();
  const copy = useCopy();
  const [isShown, setIsShown] = useState(isShownAtFirst);
  const shortTitle = title.length > longestTitle ? `${title.slice(0, longestTitle)}...` : title;
  const copyValue = () => void copy(value, `${t("vault.copy")} ${props.copied ?? shortTitle}`);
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
