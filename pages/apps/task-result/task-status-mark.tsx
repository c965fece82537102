/*
 * Shows a status as an icon and a translated word, both taken from the table behind
 * `lookOfStatus`.
 */
import type { CloudTaskResult } from "#/pages/client/cloud-tasks";
import { useTranslate } from "#/pages/kit/use-translate";
import { lookOfStatus } from "./task-status";
import styles from "./task-result.module.css";

/** How a task stands, in a word. */
export function TaskStatusMark({ status }: { readonly status: CloudTaskResult["status"] | undefined }) {
  const t = useTranslate();
  // Undefined gives the look of a running task, which has no tone, so `data-tone` is then left
  // out.
  const { label, icon, tone } = lookOfStatus(status);
  return (
    <span className={styles.status} data-tone={tone} role="status">
      <i className={icon} aria-hidden />
      {t(label)}
    </span>
  );
}
