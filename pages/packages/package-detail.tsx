/*
 * Shows a package's heading and readme once its info has come from the registry. `usePackageInfo`
 * decides between three pictures: a skeleton, a notice with a way to retry, or the package itself.
 * The readme is loaded apart from the info, by `PackageReadme`, from the address that the info
 * gives, the localized one first.
 */
import { shownLine } from "#/base/foreign-text/shown-line";
import { Skeleton } from "#/pages/kit/skeleton";
import { WebLink } from "#/pages/preview/web-link";
import { NoPackageInfo } from "./no-package-info";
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
  const { info, failure, isLoading, retry } = usePackageInfo(packageName, version);
  // Asked before `info` is, because while the request runs a missing `info` doesn't yet mean that
  // there is none.
  if (isLoading) return <Skeleton lines={12} />;
  if (!info) return <NoPackageInfo name={packageName} failure={failure} onRetry={retry} />;
  const { title, icon, packageVersion, repositoryUrl, readmeUrl, readmeLocalizedUrl } = info;
  return (
    <article className={styles.detail}>
      <header className={styles.head}>
        <PackageIcon src={icon} className={styles.icon} />
        <div>
          <h3>{title || shownLine(packageName)}</h3>
          <span className={styles.about}>
            {shownLine(packageVersion)}
            {repositoryUrl && (
              <WebLink url={repositoryUrl}>
                {shownLine(repositoryUrl)
                  .replace(/^https:\/\/github\.com\//, "")
                  .replace(/\.git$/, "")}
              </WebLink>
            )}
          </span>
        </div>
      </header>
      <PackageReadme url={readmeLocalizedUrl || readmeUrl} />
    </article>
  );
}
