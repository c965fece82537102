import type { ComponentProps } from "react";
import { IconButton } from "./icon-button";
import { MenuTrigger } from "./menu";
import styles from "./list-row.module.css";

interface RowMenuTriggerProps<Payload> extends Pick<
  ComponentProps<typeof MenuTrigger<Payload>>,
  "handle" | "payload"
> {
  readonly label: string;
}

/** Opens the menu of a `ListRow`, and shows while somebody points at the row. */
export function RowMenuTrigger<Payload>({ label, ...trigger }: RowMenuTriggerProps<Payload>) {
  return (
    <MenuTrigger
      {...trigger}
      render={
        <IconButton
          className={styles.menu}
          label={label}
          icon="i-hugeicons:more-horizontal"
          tooltip={false}
        />
      }
    />
  );
}
