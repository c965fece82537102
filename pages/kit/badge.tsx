/*
 * Renders a span styled by variant; a caller's className is added to the badge's classes, while
 * other props, spread last, can override data-slot.
 */
import clsx from "clsx";
import type { ComponentProps } from "react";
import styles from "./badge.module.css";

interface BadgeProps extends ComponentProps<"span"> {
  readonly variant?: "default" | "secondary" | "outline" | "success" | "warning" | "jobDoneHalf";
}

/** A word that marks what it stands beside. */
export function Badge({ variant = "default", className, ...element }: BadgeProps) {
  return <span data-slot="badge" className={clsx(styles.badge, styles[variant], className)} {...element} />;
}
