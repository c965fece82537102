/*
 * Shows one package: icon, title, version, repository and readme. The head needs the registry's
 * info first; the readme then loads on its own below it, so the head doesn't wait for the text.
 */
import { EmptyState } from "#/pages/kit/empty-state";
import { Skeleton } from "#/pages/kit/skeleton";
import { useTranslate } from "#/pages/kit/use-translate";
import { WebLink } from "#/pages/preview/web-link";
import { PackageIcon } from "./package-icon";
import { PackageReadme } from "./package-readme";
import { usePackageInfo } from "./use-package-info";
import styles from "./package-detail.module.css";

interface PackageDetailProps {
  readonly packageName: string;
  readonly version?: string | undefined;
}

/** A package and what its author tells of it. */
export function PackageDetail({ packageName, version }: PackageDetailProps) {
  const t = useTranslate();
  const { info, isLoading } = usePackageInfo(packageName, version);
  if (isLoading) return <Skeleton lines={12} />;
  // Also reached when the registry could not be asked: the failure isn't told apart here.
  if (!info) return <EmptyState title={packageName}>{t("packageStore.noPackageInfo")}</EmptyState>;
  // An empty title falls back to the package's name, and the localized readme goes before the
  // general one. A GitHub address is cut to owner and name, so that acme/tea.git shows as
  // acme/tea.
  const { title, icon, packageVersion, repositoryUrl, readmeUrl, readmeLocalizedUrl } = info;
  return (
    <article className={styles.detail}>
      <header className={styles.head}>
        <PackageIcon src={icon} className={styles.icon} />
        <div>
          <h3>{title || packageName}</h3>
          <span className={styles.about}>
            {packageVersion}
            {repositoryUrl && (
              <WebLink url={repositoryUrl}>
                {repositoryUrl.replace(/^https:\/\/github\.com\//, "").replace(/\.git$/, "")}
              </WebLink>
            )}
          </span>
        </div>
      </header>
      <PackageReadme url={readmeLocalizedUrl || readmeUrl} />
    </article>
  );
}
