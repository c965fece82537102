import { Menu as Kit } from "@base-ui/react/menu";
import clsx from "clsx";
import type { ComponentProps } from "react";
import styles from "./popup.module.css";

export const Menu = Kit.Root;
export const MenuTrigger = Kit.Trigger;
/** Joins one menu to the triggers of many rows. */
export const createMenuHandle = Kit.createHandle;

type Placement = Pick<ComponentProps<typeof Kit.Positioner>, "align" | "alignOffset" | "side" | "sideOffset">;

export function MenuContent({
  align = "start",
  alignOffset = 0,
  side = "bottom",
  sideOffset = 4,
  className,
  ...popup
}: Placement & ComponentProps<typeof Kit.Popup> & { className?: string }) {
  return (
    <Kit.Portal>
      <Kit.Positioner {...{ align, alignOffset, side, sideOffset }} className={styles.layer}>
        <Kit.Popup
          data-slot="menu-content"
          className={clsx(styles.panel, styles.menu, className)}
          {...popup}
        />
      </Kit.Positioner>
    </Kit.Portal>
  );
}

export function MenuItem({
  className,
  danger,
  ...item
}: ComponentProps<typeof Kit.Item> & { className?: string; danger?: boolean }) {
  return (
    <Kit.Item
      data-slot="menu-item"
      data-danger={danger || undefined}
      className={clsx(styles.item, className)}
      {...item}
    />
  );
}

export function MenuSeparator() {
  return <Kit.Separator className={styles.separator} />;
}
