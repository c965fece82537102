import { type CSSProperties, type ReactNode, useRef } from "react";
import { shownLine } from "#/base/foreign-text/shown-line";
import { firstField } from "./first-field";
import { IconButton } from "./icon-button";
import { Modal, ModalTitle } from "./modal";
import { useTranslate } from "./use-translate";
import styles from "./dialog.module.css";

interface DialogProps {
  readonly title: string;
  /** The class of an icon before the title. */
  readonly icon?: string;
  /** The icon warns. */
  readonly isWarning?: boolean;
  /** In pixels, or as CSS says it, as long as the window has room. */
  readonly width?: number | string;
  /** Follows the title, such as buttons for the whole content. */
  readonly extra?: ReactNode;
  /** Buttons below the content, the most important one last. */
  readonly actions?: ReactNode;
  /** The user wants to leave. */
  readonly onClose: () => void;
  readonly children: ReactNode;
}

/** Something to read or to fill in, over the page. The first field gets the keyboard, or else the way out. */
export function Dialog(props: DialogProps) {
  const { title, icon, isWarning = false, width = 480, extra, actions, onClose, children } = props;
  const t = useTranslate();
  const closeButton = useRef<HTMLButtonElement>(null);
  const body = useRef<HTMLDivElement>(null);
  return (
    <Modal
      className={styles.dialog}
      style={{ "--width": typeof width === "number" ? `${width}px` : width } as CSSProperties}
      initialFocus={() => firstField(body.current) ?? closeButton.current}
      onClose={onClose}
    >
      <div className={styles.head}>
        {icon && (
          <span className={styles.icon} data-warning={isWarning || undefined} aria-hidden>
            <i className={icon} />
          </span>
        )}
        <ModalTitle className={styles.title}>{shownLine(title)}</ModalTitle>
        {extra}
        <IconButton
          ref={closeButton}
          className={styles.close}
          label={t("close")}
          icon="i-hugeicons:cancel-01"
          tooltip={false}
          onClick={onClose}
        />
      </div>
      <div ref={body} className={styles.body}>
        {children}
      </div>
      {actions && <div className={styles.actions}>{actions}</div>}
    </Modal>
  );
}
