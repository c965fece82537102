/*
 * Draws a heading that folds and unfolds the rows below it, by its arrow or its title.
 */
import { type ReactNode, useState } from "react";
import { HandleRow } from "#/pages/designer/kit/handle-row";
import styles from "./settings-group.module.css";

interface SettingsGroupProps {
  readonly title: string;
  /**
   * Read at the first render only; later changes don't fold or unfold the group.
   */
  readonly startsOpen?: boolean;
  readonly children: ReactNode;
}

/** Settings that belong together, under a heading that folds them. */
export function SettingsGroup({ title, startsOpen = true, children }: SettingsGroupProps) {
  const [isOpen, setOpen] = useState(startsOpen);
  // Folding unmounts the children, so state they hold themselves is lost.
  return (
    <>
      <HandleRow
        valueOnly
        expanded={isOpen}
        onExpandedChange={setOpen}
        value={
          <span className={styles.title} onClick={() => setOpen(!isOpen)}>
            {title}
          </span>
        }
      />
      {isOpen && children}
    </>
  );
}
