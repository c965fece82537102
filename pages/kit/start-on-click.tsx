import { type ReactNode, useState } from "react";
import { cell } from "#/base/cell";
import { isDesktopApp } from "#/pages/client/desktop";
import { wasBrowserHeldUp } from "#/pages/client/foreign-documents/watch-browser";
import { Button } from "./button";
import { useTranslate } from "./use-translate";
import { useValue } from "./use-value";
import styles from "./start-on-click.module.css";

/** What the user has started stays so wherever it stands, until the page ends. */
const started$ = cell<ReadonlySet<string>>(new Set());

interface StartOnClickProps {
  /** What would run: a document, or the code of a package. */
  readonly code: string;
  readonly children: ReactNode;
}

/**
 * Code from anybody, which runs at once in the program alone. No content policy keeps a document from calling hosts of its
 * choice, and telling them what it knows; the program closes these ways, and a browser can't. Once some has held the program
 * up, what comes into sight later waits for a click there, too.
 */
export function StartOnClick({ code, children }: StartOnClickProps) {
  const t = useTranslate();
  const started = useValue(started$);
  const [isAtOnce] = useState(() => isDesktopApp && !wasBrowserHeldUp());
  if (isAtOnce || started.has(code)) return children;
  return (
    <div className={styles.place}>
      <Button icon="i-hugeicons:play" onClick={() => started$.set(new Set([...started, code]))}>
        {t("chat.iframe.start")}
      </Button>
    </div>
  );
}
