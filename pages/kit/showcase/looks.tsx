/*
 * Repeats its children once for each look, under a name and with a `data-look` mark on the box
 * around them. Each copy is mounted separately and so has its own state.
 */
import { type ReactNode, useEffect } from "react";
import { pretendLooks } from "./pretend-looks";
import styles from "./showcase-page.module.css";

/**
 * The plain look is undefined, so React leaves the attribute out.
 */
const looks = [
  { look: undefined, name: "Plain" },
  { look: "hover", name: "Pointed at" },
  { look: "active", name: "Pressed" },
  { look: "focus", name: "Focused" },
];

/** The same widgets in every look that pointer and keyboard give them. */
export function Looks({ children }: { readonly children: ReactNode }) {
  // Runs after the boxes are on the page and not again when they are redrawn. A function that it
  // returned would be the cleanup.
  useEffect(pretendLooks, []);
  return looks.map(({ look, name }) => (
    <div key={name} className={styles.look}>
      <small className={styles.name}>{name}</small>
      <div className={styles.states} data-look={look}>
        {children}
      </div>
    </div>
  ));
}
