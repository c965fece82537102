import type { ReactNode } from "react";
import { Button } from "#/pages/kit/button";
import { useTranslate } from "#/pages/kit/use-translate";
import styles from "./page-card.module.css";

/** As high as a page is shown at first. */
export const pageHeight = 451;

interface PageCardProps {
  readonly onOpen: () => void;
  readonly children: ReactNode;
}

/** The frame around a page within the page. It doesn't say whose page that is: a site can lead on to another one. */
export function PageCard({ onOpen, children }: PageCardProps) {
  const t = useTranslate();
  return (
    <div className={styles.card}>
      <div className={styles.head}>
        <span className={styles.title}>{t("chat.iframe.header-title")}</span>
        <Button small variant="quiet" icon="i-hugeicons:link-square-02" onClick={onOpen}>
          {t("chat.iframe.open-new-window")}
        </Button>
      </div>
      {children}
    </div>
  );
}
