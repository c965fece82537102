/*
 * A button whose label and icon follow `collapsed`. It holds no state: the caller switches
 * `collapsed`, usually from the `onClick` that is passed through.
 */
import type { ComponentProps } from "react";
import { IconButton } from "./icon-button";

interface SideNavCollapseButtonProps extends Omit<ComponentProps<typeof IconButton>, "icon" | "label"> {
  collapsed: boolean;
  expandLabel: string;
  collapseLabel: string;
}

export function SideNavCollapseButton({
  collapsed,
  expandLabel,
  collapseLabel,
  ...button
}: SideNavCollapseButtonProps) {
  // The label names what a click leads to, not the present state.
  return (
    <IconButton
      label={collapsed ? expandLabel : collapseLabel}
      icon={collapsed ? "i-hugeicons:sidebar-left" : "i-hugeicons:sidebar-left-01"}
      {...button}
    />
  );
}
