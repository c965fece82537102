/*
 * Makes the kit's popover out of Base UI's parts. Root and trigger pass through unchanged, while
 * the panel comes from `popupContent`, which adds the portal, the placement and the guard for held
 * keys.
 */
import { Popover as Kit } from "@base-ui/react/popover";
import clsx from "clsx";
import type { ComponentProps } from "react";
import { type Placement, popupContent } from "./popup-content";
import styles from "./popup.module.css";

export const Popover = Kit.Root;
export const PopoverTrigger = Kit.Trigger;

/**
 * `aria-label` is left out, so that the required `label` is the one way to name the panel.
 */
type Popup = Omit<ComponentProps<typeof Kit.Popup>, "className" | "aria-label">;

interface PopoverContentProps extends Placement, Popup {
  /** What it is, for screen readers. */
  readonly label: string;
  readonly className?: string;
}

/**
 * Made once for the module: a component created during a render would be a new type each time, and
 * React would mount the panel anew.
 */
const Panel = popupContent<Popup>(Kit, {
  slot: "popover-content",
  className: clsx(styles.panel, styles.popover),
  placement: { align: "center", alignOffset: 0, side: "bottom", sideOffset: 6 },
  takesKeys: true,
});

export function PopoverContent({ label, ...panel }: PopoverContentProps) {
  return <Panel aria-label={label} {...panel} />;
}
