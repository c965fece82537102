import { shownLine } from "#/base/foreign-text/shown-line";
import type { PackageListItem } from "#/pages/flow/workspace/package-list-item";
import { WithTooltip } from "#/pages/kit/tooltip";
import { useTranslate } from "#/pages/kit/use-translate";
import styles from "./package-author.module.css";

/** Who has made a package, with a mark where they are verified. */
export function PackageAuthor({ found: { owner, maintainers } }: { readonly found: PackageListItem }) {
  const t = useTranslate();
  const [maintainer] = maintainers;
  const name = owner?.nickname || owner?.username || maintainer?.name || maintainer?.id || "unknown";
  const role = owner?.role === "trusted" || owner?.role === "official" ? owner.role : undefined;
  return (
    <>
      {role && (
        <WithTooltip label={t(`verifiedUserBadge.${role}`)} isMark>
          <i
            className={`i-hugeicons:checkmark-badge-01 ${styles.mark}`}
            role="img"
            aria-label={t(`verifiedUserBadge.${role}`)}
            title="" // the words of the row around it would come too
          />
        </WithTooltip>
      )}{" "}
      <span>{shownLine(name)}</span>
    </>
  );
}
