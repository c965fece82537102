import type { ReactNode } from "react";
import logo from "#/pages/kit/logo.svg";
import { ProgressBar } from "#/pages/kit/progress-bar";
import styles from "./start-page.module.css";

interface StartPageProps {
  /** Below the name, which keeps its place whether this has come or not. */
  readonly children?: ReactNode;
}

/** What the window shows from its first moment, until it is known who uses it. The window can be moved by it. */
export function StartPage({ children }: StartPageProps) {
  return (
    <main className={styles.page}>
      <div className={styles.content}>
        <img className={styles.logo} src={logo} alt="ZAVIK AI logo" draggable={false} />
        <h1 className={styles.name}>ZAVIK AI</h1>
        <div className={styles.rest}>
          {children ?? (
            <div className={styles.waiting}>
              <ProgressBar label="ZAVIK AI" />
            </div>
          )}
        </div>
      </div>
    </main>
  );
}
