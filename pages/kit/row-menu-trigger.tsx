import type { ComponentProps } from "react";
import { IconButton } from "./icon-button";
import { MenuTrigger } from "./menu";
import styles from "./list-row.module.css";

interface RowMenuTriggerProps<Payload> extends Pick<
  ComponentProps<typeof MenuTrigger<Payload>>,
  "handle" | "payload"
> {
  readonly label: string;
  /** There is no menu for now. */
  readonly disabled?: boolean;
  /** Below 0 where other keys than Tab lead to it. */
  readonly tabIndex?: number;
}

/** Opens the menu of a `ListRow`, and shows while somebody points at the row. */
export function RowMenuTrigger<Payload>({
  label,
  disabled = false,
  tabIndex = 0,
  ...trigger
}: RowMenuTriggerProps<Payload>) {
  return (
    <MenuTrigger
      {...trigger}
      disabled={disabled}
      render={
        <IconButton
          className={styles.menu}
          label={label}
          icon="i-hugeicons:more-horizontal"
          tooltip={false}
          tabIndex={tabIndex}
          disabled={false} // that would lose the focus, which comes back to it from the menu
          aria-disabled={disabled}
        />
      }
    />
  );
}
