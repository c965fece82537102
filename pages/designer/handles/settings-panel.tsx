/*
 * Draws the settings of a row as a panel with a header, optional buttons and a grip that changes
 * its width. Width, zoom and a callback for the shown panel come from the handle editor's context,
 * and where the context lacks a width or zoom, local defaults stand in.
 */
import { type ReactNode, useEffect, useRef, useState } from "react";
import { cell } from "#/base/cell";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { MiniButton } from "#/pages/designer/kit/mini-button";
import { ResizeHandle } from "#/pages/kit/resize-handle";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { useHandleEditor } from "./handle-editor-context";
import styles from "./settings-panel.module.css";

/** In pixels. */
const minWidth = 400;

/**
 * The zoom where the context gives none. Panels share this cell, so it must not be written to.
 */
const plain$ = cell(1);

interface SettingsPanelProps {
  readonly title: string;
  readonly onClose: () => void;
  /** Removes what the panel is about. */
  readonly onDelete?: (() => void) | undefined;
  /** Buttons for what the panel shows. */
  readonly actions?: ReactNode;
  readonly children: ReactNode;
}

/** The settings of one row, beside its node. */
export function SettingsPanel({ title, onClose, onDelete, actions, children }: SettingsPanelProps) {
  const t = useTranslate();
  // Holds the width when the context has no cell for it; such a width is lost when the panel
  // unmounts.
  const [ownWidth$] = useState(() => cell<number | undefined>(undefined));
  const { settingsWidth$: width$ = ownWidth$, zoom$ = plain$, showSettings } = useHandleEditor();
  const panel = useRef<HTMLElement>(null);
  // Effects run after the ref is set, so the element exists. Whatever showSettings returns becomes
  // the effect's cleanup.
  useEffect(() => showSettings?.(panel.current!), [showSettings]);
  // The minimum is applied on reading too: nothing stored gives max(400, 0) = 400, a stored 250
  // gives 400, and 600 stays.
  const width = Math.max(minWidth, useValue(width$) ?? 0);
  return (
    // A key that deletes something here leaves the node alone.
    <section
      ref={panel}
      className={`${styles.panel} ${designerClasses.noKey}`}
      style={{ width }}
      aria-label={title}
    >
      <header className={`${styles.head} ${designerClasses.nodeDragHandle}`}>
        <span className={styles.title}>{title}</span>
        {onDelete && <MiniButton label={t("delete")} icon="i-codicon:trash" onClick={onDelete} />}
        {actions}
        <MiniButton label={t("close")} icon="i-codicon:close" onClick={onClose} />
      </header>
      {children}
      <ResizeHandle
        label={title}
        className={styles.grip}
        offset={width}
        zoom={useValue(zoom$)}
        onChange={(next) => width$.set(Math.max(minWidth, next))}
      />
    </section>
  );
}
