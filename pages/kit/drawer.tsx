import type { ReactNode } from "react";
import { IconButton } from "./icon-button";
import { Modal } from "./modal";
import { useTranslate } from "./use-translate";
import styles from "./drawer.module.css";

interface DrawerProps {
  /** What it holds, for screen readers. */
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
  return (
    <Modal className={styles.drawer} data-side={side} aria-label={label} open={open} onClose={onClose}>
      {children}
      <IconButton
        className={styles.close}
        icon="i-hugeicons:cancel-01"
        label={t("close")}
        onClick={onClose}
      />
    </Modal>
  );
}
