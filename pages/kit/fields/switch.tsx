/*
 * Draws the kit's switch with the name and state of the field around it; props given directly are
 * spread last and so win over the field's.
 */
import { Switch as Kit } from "@base-ui/react/switch";
import clsx from "clsx";
import type { ComponentProps } from "react";
import { useField } from "./use-field";
import styles from "./switch.module.css";

/** Turns something on and off, at once. */
export function Switch({ className, ...root }: ComponentProps<typeof Kit.Root> & { className?: string }) {
  return (
    <Kit.Root data-slot="switch" className={clsx(styles.track, className)} {...useField()} {...root}>
      <Kit.Thumb data-slot="switch-thumb" className={styles.thumb} />
    </Kit.Root>
  );
}
