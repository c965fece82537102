import { Popover as Kit } from "@base-ui/react/popover";
import clsx from "clsx";
import type { ComponentProps } from "react";
import { popupContent } from "./popup-content";
import styles from "./popup.module.css";

export const Popover = Kit.Root;
export const PopoverTrigger = Kit.Trigger;
export const PopoverTitle = Kit.Title;

export const PopoverContent = popupContent<Omit<ComponentProps<typeof Kit.Popup>, "className">>(Kit, {
  slot: "popover-content",
  className: clsx(styles.panel, styles.popover),
  placement: { align: "center", alignOffset: 0, side: "bottom", sideOffset: 6 },
});
