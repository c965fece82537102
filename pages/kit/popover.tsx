import { Popover as Kit } from "@base-ui/react/popover";
import clsx from "clsx";
import type { ComponentProps } from "react";
import styles from "./popup.module.css";

export const Popover = Kit.Root;
export const PopoverTrigger = Kit.Trigger;

type Placement = Pick<ComponentProps<typeof Kit.Positioner>, "align" | "alignOffset" | "side" | "sideOffset">;

export function PopoverContent({
  align = "center",
  alignOffset = 0,
  side = "bottom",
  sideOffset = 6,
  className,
  ...popup
}: Placement & ComponentProps<typeof Kit.Popup> & { className?: string }) {
  return (
    <Kit.Portal>
      <Kit.Positioner {...{ align, alignOffset, side, sideOffset }} className={styles.layer}>
        <Kit.Popup
          data-slot="popover-content"
          className={clsx(styles.panel, styles.popover, className)}
          {...popup}
        />
      </Kit.Positioner>
    </Kit.Portal>
  );
}
