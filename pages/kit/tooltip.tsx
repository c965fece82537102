import { Tooltip as Kit } from "@base-ui/react/tooltip";
import clsx from "clsx";
import type { ComponentProps, ReactElement } from "react";
import styles from "./popup.module.css";

type Placement = Pick<ComponentProps<typeof Kit.Positioner>, "align" | "alignOffset" | "side" | "sideOffset">;

function TooltipContent({
  align = "center",
  alignOffset = 0,
  side = "top",
  sideOffset = 4,
  className,
  ...popup
}: Placement & ComponentProps<typeof Kit.Popup> & { className?: string }) {
  return (
    <Kit.Portal>
      <Kit.Positioner {...{ align, alignOffset, side, sideOffset }} className={styles.layer}>
        <Kit.Popup data-slot="tooltip-content" className={clsx(styles.tooltip, className)} {...popup} />
      </Kit.Positioner>
    </Kit.Portal>
  );
}

/** One control with a label that appears on hover and on keyboard focus. */
export function WithTooltip({
  label,
  children,
  ...placement
}: Placement & { label: string; children: ReactElement }) {
  return (
    <Kit.Root>
      <Kit.Trigger render={children} delay={400} />
      <TooltipContent {...placement}>{label}</TooltipContent>
    </Kit.Root>
  );
}
