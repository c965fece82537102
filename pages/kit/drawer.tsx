import clsx from "clsx";
import type { ReactNode } from "react";
import { windowButtons } from "#/pages/client/desktop";
import { IconButton } from "./icon-button";
import { Modal } from "./modal";
import { useTranslate } from "./use-translate";
import styles from "./drawer.module.css";

interface DrawerProps {
  /** What it holds. Only a drawer at the right shows it. */
  readonly label: string;
  readonly open: boolean;
  /** The edge of the window from which it comes. */
  readonly side?: "left" | "right";
  readonly onClose: () => void;
  readonly children: ReactNode;
}

/** Comes in from an edge of the window and goes back there. */
export function Drawer({ label, open, side = "left", onClose, children }: DrawerProps) {
  const t = useTranslate();
  const close = <IconButton icon="i-hugeicons:cancel-01" label={t("close")} onClick={onClose} />;
  return (
    <Modal className={styles.drawer} data-side={side} aria-label={label} open={open} onClose={onClose}>
      {side === "right" && (
        <div className={clsx(styles.head, windowButtons === "right" && styles.beforeButtons)}>
          <h2>{label}</h2>
          {close}
        </div>
      )}
      {children}
      {side === "left" && <div className={styles.close}>{close}</div>}
    </Modal>
  );
}
