/*
 * Frames one example of the showcase: a heading with its title, and the children in a styled
 * container below.
 */
import type { ReactNode } from "react";
import styles from "./showcase-page.module.css";

export function Specimen({ title, children }: { readonly title: string; readonly children: ReactNode }) {
  return (
    <section>
      <h2 className={styles.title}>{title}</h2>
      <div className={styles.states}>{children}</div>
    </section>
  );
}
