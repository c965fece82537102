/*
 * Dresses the menu parts of Base UI in the shared popup styles and marks several with a
 * `data-slot`. The root, the handle and the group pass through unchanged. The panel comes from
 * `popupContent`, and a submenu uses that same panel within a root of its own, placed to the side.
 */
import { Menu as Kit } from "@base-ui/react/menu";
import clsx from "clsx";
import type { ComponentProps, ReactNode } from "react";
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
  takesKeys: true,
});

/**
 * `className` and `danger` are taken out before the spread, so a caller's class is added to the
 * item's own. When `danger` is false the attribute is left off, for React would write "false" and
 * a selector for its mere presence would still match.
 */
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

/** An item that is chosen or not. */
export function MenuChoice({ children, ...item }: ComponentProps<typeof Kit.CheckboxItem>) {
  // The spread comes last: a `className` given here replaces the item's style, unlike in
  // `MenuItem`.
  return (
    <Kit.CheckboxItem data-slot="menu-item" className={styles.item} {...item}>
      {children}
      <Kit.CheckboxItemIndicator className={styles.mark}>
        <i className="i-hugeicons:tick-02" aria-hidden />
      </Kit.CheckboxItemIndicator>
    </Kit.CheckboxItem>
  );
}

export const MenuGroup = Kit.Group;

/**
 * Must stand inside a `MenuGroup`, which takes its accessible name from it.
 */
export function MenuGroupLabel({ children }: { readonly children: ReactNode }) {
  return <Kit.GroupLabel className={styles.heading}>{children}</Kit.GroupLabel>;
}

interface SubmenuProps {
  /** What the item shows. */
  readonly label: ReactNode;
  /**
   * Goes to the panel that opens, not to the item.
   */
  readonly className?: string;
  /** The submenu's items. */
  readonly children: ReactNode;
}

/** An item that opens another menu beside it, by pointer, Enter or the right arrow. */
export function Submenu({ label, className, children }: SubmenuProps) {
  return (
    <Kit.SubmenuRoot>
      <Kit.SubmenuTrigger className={styles.item}>
        {label}
        <i className={clsx("i-hugeicons:arrow-right-01", styles.deeper)} aria-hidden />
      </Kit.SubmenuTrigger>
      <MenuContent className={className} side="right" sideOffset={-1} alignOffset={-5}>
        {children}
      </MenuContent>
    </Kit.SubmenuRoot>
  );
}

export function MenuSeparator() {
  return <Kit.Separator data-slot="menu-separator" className={styles.separator} />;
}
