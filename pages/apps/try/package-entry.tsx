/*
 * Draws one package as a row of a list, which selects the package on a click. The package comes in
 * as a prop, while the selection and the starred names are shared with other parts of the page. A
 * star set in the head of the package therefore shows in its row too.
 */
import { shownLine } from "#/base/foreign-text/shown-line";
import type { PackageListItem } from "#/pages/flow/workspace/package-list-item";
import { ListRow } from "#/pages/kit/list-row";
import { useLanguage, useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { PackageAuthor } from "#/pages/packages/package-author";
import { PackageIcon } from "#/pages/packages/package-icon";
import { useWebStore } from "#/pages/session/web-store-provider";
import { useSelectedPackage } from "./selected-package";
import { tryStoreOf } from "./try-store";
import styles from "./package-entry.module.css";

/** A package in a list: what it is for, who has made it, and how many use it. */
export function PackageEntry({ found }: { readonly found: PackageListItem }) {
  const t = useTranslate();
  const language = useLanguage();
  const { selected, select } = useSelectedPackage();
  // Stars go by the package's name alone, so the version listed here makes no difference.
  const isStarred = useValue(tryStoreOf(useWebStore()).$.starredPackageNames$).includes(found.name);
  // A package without a download count shows 0. The number is written in the user's language:
  // 12345 reads 12,345 in English.
  const { name, version, displayName, icon, downloadCount = 0 } = found;
  const title = displayName || shownLine(name);
  const description = shownLine(found.description ?? "");
  // The tooltip has the title and version on its first line and the description on a second. An
  // empty description is filtered out, so that no blank line is left at the end.
  return (
    <ListRow
      className={styles.entry}
      icon={<PackageIcon src={icon} className={styles.icon} />}
      current={name === selected}
      title={[`${title} ${shownLine(version)}`, description].filter(Boolean).join("\n")}
      onClick={() => select(name)}
    >
      <span className={styles.head}>
        <span className={styles.name}>{title}</span>
        {isStarred && <i className="i-fa6-solid:star" role="img" aria-label={t("try.starred")} />}
      </span>
      <small>{description}</small>
      <small className={styles.author}>
        <PackageAuthor found={found} />
        <span className={styles.downloads}>
          <i className="i-hugeicons:cloud-download" aria-hidden /> {downloadCount.toLocaleString(language)}
        </span>
      </small>
    </ListRow>
  );
}
