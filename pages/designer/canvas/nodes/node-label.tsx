import clsx from "clsx";
import type { ComponentProps } from "react";
import { useValue } from "#/pages/kit/use-value";
import { useAnyDesigner } from "../designer-context";
import { zoomLook } from "./detail-level";
import styles from "./node-label.module.css";

/** Stands above the corner of a node, and can be read from far away. With a click it is a button. */
export function NodeLabel({ className, onClick, ...label }: ComponentProps<"button">) {
  const scale = useValue(zoomLook(useAnyDesigner()).labelScale$);
  const look = { className: clsx(styles.label, className), style: { scale: String(scale) } };
  return onClick ? (
    <button type="button" {...label} {...look} onClick={onClick} />
  ) : (
    <div {...(label as ComponentProps<"div">)} {...look} />
  );
}
