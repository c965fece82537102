import clsx from "clsx";
import { type ComponentProps, useState } from "react";
import { designerClasses } from "#/pages/designer/core/page-markers";
import styles from "./wheel-box.module.css";

/** Something on a node that scrolls by itself. The wheel is its own while it has the focus, and else the canvas's. */
export function WheelBox({ className, ...box }: ComponentProps<"div">) {
  const [isActive, setActive] = useState(false);
  return (
    <div
      {...box}
      tabIndex={-1}
      className={clsx(
        styles.box,
        designerClasses.noDrag,
        designerClasses.noKey,
        isActive && designerClasses.noWheel,
        className,
      )}
      onFocus={() => setActive(true)}
      onBlur={({ currentTarget, relatedTarget }) => setActive(currentTarget.contains(relatedTarget))}
    />
  );
}
