import { Menu as Kit } from "@base-ui/react/menu";
import clsx from "clsx";
import type { ComponentProps } from "react";
import { popupContent } from "./popup-content";
import styles from "./popup.module.css";

export const Menu = Kit.Root;
/** Joins one menu to the triggers of many rows. */
export const createMenuHandle = Kit.createHandle;

export function MenuTrigger<Payload>(trigger: ComponentProps<typeof Kit.Trigger<Payload>>) {
  return <Kit.Trigger data-slot="menu-trigger" {...trigger} />;
}

export const MenuContent = popupContent<Omit<ComponentProps<typeof Kit.Popup>, "className">>(Kit, {
  slot: "menu-content",
  className: clsx(styles.panel, styles.menu),
  placement: { align: "start", alignOffset: 0, side: "bottom", sideOffset: 4 },
});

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
  return <Kit.Separator data-slot="menu-separator" className={styles.separator} />;
}
