/*
 * Shows a package in one row: its name, the state of its download and, while that runs, the
 * percentage.
 */
import { useTranslate } from "#/pages/kit/use-translate";
import type { PackageBubble } from "./bubble";
import styles from "./package-row.module.css";

const texts = {
  running: "chat.downloading",
  complete: "chat.download-success",
  error: "chat.download-failed",
  aborted: "chat.download-cancelled",
} as const;

/** A package that the assistant fetches. */
export function PackageRow({ bubble }: { readonly bubble: PackageBubble }) {
  const t = useTranslate();
  const { packageName, status, progress } = bubble;
  // Progress is compared with undefined, so that 0 still shows as " 0%"; 41.6 shows as " 42%".
  // Without progress the state stands alone.
  return (
    <div className={styles.row}>
      <i className="i-hugeicons:package" aria-hidden />
      <span className={styles.name}>{packageName}</span>
      <span className={styles.state}>
        {t(texts[status])}
        {status === "running" && progress !== undefined && ` ${Math.round(progress)}%`}
      </span>
    </div>
  );
}
