/*
 * Draws the fixed words for a stopped reply and, behind a dot, the reason if stopDetail returns
 * one. A missing or blank message, or the one for the user's own stop, adds nothing.
 */
import { shownLine } from "#/base/foreign-text/shown-line";
import { useTranslate } from "#/pages/kit/use-translate";
import type { StoppedBubble } from "./bubble";
import { stopDetail } from "./stop-detail";
import styles from "./stopped-notice.module.css";

/** Says that a reply ends before its end. */
export function StoppedNotice({ bubble: { abortMessage } }: { readonly bubble: StoppedBubble }) {
  const t = useTranslate();
  const detail = stopDetail(abortMessage, t);
  return (
    <div className={styles.notice}>
      <i className="i-hugeicons:stop-circle" aria-hidden />
      <span>
        {t("chat.response-stopped")}
        {detail && ` · ${shownLine(detail)}`}
      </span>
    </div>
  );
}
