import clsx from "clsx";
import type { ReactNode } from "react";
import { windowButtons } from "#/pages/client/desktop";
import styles from "./column-bar.module.css";

/** The top bar of what stands beside a chat, at the right edge of the window. */
export function ColumnBar({ children }: { readonly children: ReactNode }) {
  return (
    <header
      className={clsx(
        styles.bar,
        windowButtons === "right" && styles.beforeButtons,
        windowButtons === "left" && styles.afterButtons,
      )}
    >
      {children}
    </header>
  );
}
