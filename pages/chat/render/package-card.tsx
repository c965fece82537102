/*
 * Shows a package by its address, its icon, title and description, and the state of its download.
 * The bubble gives the name, status and progress, while `usePackageInfo` looks up the rest by
 * name, so the outcome is drawn even while the summary is still a skeleton. It needs a
 * `MessageContext` around it, since `useMessageContext` throws without one.
 */
import { shownLine } from "#/base/foreign-text/shown-line";
import { packageHubUrl } from "#/pages/client/package-hub";
import { ProgressBar } from "#/pages/kit/progress-bar";
import { Skeleton } from "#/pages/kit/skeleton";
import { useTranslate } from "#/pages/kit/use-translate";
import { PackageIcon } from "#/pages/packages/package-icon";
import { PackageInfoButton } from "#/pages/packages/package-info-button";
import { usePackageInfo } from "#/pages/packages/use-package-info";
import { WebLink } from "#/pages/preview/web-link";
import type { PackageBubble } from "./bubble";
import { useMessageContext } from "./message-context";
import frame from "./call-card.module.css";
import styles from "./package-card.module.css";

/**
 * Looked up by the status of the bubble; the label serves both the outcome line and the progress
 * bar.
 */
const outcomes = {
  running: { label: "chat.downloading", icon: "i-hugeicons:loading-03 is-spinning" },
  error: { label: "chat.download-failed", icon: "i-hugeicons:alert-circle" },
  aborted: { label: "chat.download-cancelled", icon: "i-hugeicons:cancel-circle" },
} as const;

/** A package that the assistant fetches: what it is, and how far it has come. */
export function PackageCard({ bubble }: { readonly bubble: PackageBubble }) {
  const t = useTranslate();
  const { viewPackage } = useMessageContext();
  // A download that has not told its progress counts as 0, so the bar has a number from the start.
  const { packageName, status, progress = 0 } = bubble;
  const { label, icon } = outcomes[status];
  const { info, isLoading } = usePackageInfo(packageName);
  // Empty both when nothing is known of the package and when its description is missing. The
  // summary tells these apart by `info`: the first shows the "noPackageInfo" text, the second an
  // empty line.
  const description = shownLine(info?.description ?? "");
  return (
    <section className={frame.card}>
      <header className={styles.head}>
        {t("chat.requestInstall")}:
        <span className={styles.name}>
          <WebLink url={packageHubUrl(packageName)}>{shownLine(packageName)}</WebLink>
        </span>
        <PackageInfoButton packageName={packageName} onView={() => viewPackage(packageName)} />
      </header>
      {isLoading ? (
        <Skeleton lines={2} />
      ) : (
        <div className={styles.summary}>
          <PackageIcon src={info?.icon} className={styles.icon} />
          <div>
            <div className={styles.title}>{info?.title || shownLine(packageName)}</div>
            <div className={styles.description} title={description}>
              {info ? description : t("packageStore.noPackageInfo")}
            </div>
          </div>
        </div>
      )}
      <div className={styles.outcome} role="status" data-status={status}>
        <i className={icon} aria-hidden />
        {t(label)}
      </div>
      {status === "running" && <ProgressBar label={t(label)} percent={progress} />}
    </section>
  );
}
