import type { ReactNode } from "react";
import type { Writable } from "#/base/cell";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { MiniButton } from "#/pages/designer/kit/mini-button";
import { ResizeHandle } from "#/pages/kit/resize-handle";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import styles from "./settings-panel.module.css";

interface SettingsPanelProps {
  readonly title: string;
  /** In pixels. All panels of a designer have the same. */
  readonly width$: Writable<number | undefined>;
  readonly minWidth: number;
  /** How large the canvas is drawn. */
  readonly zoom?: number;
  readonly onClose: () => void;
  /** Removes what the panel is about. */
  readonly onDelete?: (() => void) | undefined;
  readonly children: ReactNode;
}

/** The settings of one row, beside its node. */
export function SettingsPanel(props: SettingsPanelProps) {
  const { title, width$, minWidth, onClose, onDelete } = props;
  const t = useTranslate();
  const width = Math.max(minWidth, useValue(width$) ?? 0);
  return (
    <section className={styles.panel} style={{ width }} aria-label={title}>
      <header className={`${styles.head} ${designerClasses.nodeDragHandle}`}>
        <span className={styles.title}>{title}</span>
        {onDelete && <MiniButton label={t("delete")} icon="i-codicon:trash" onClick={onDelete} />}
        <MiniButton label={t("close")} icon="i-codicon:close" onClick={onClose} />
      </header>
      {props.children}
      <ResizeHandle
        label={title}
        className={styles.grip}
        offset={width}
        zoom={props.zoom}
        onChange={(next) => width$.set(Math.max(minWidth, next))}
      />
    </section>
  );
}
