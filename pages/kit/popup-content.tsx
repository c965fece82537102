import clsx from "clsx";
import type { ComponentType, ReactNode, RefObject } from "react";
import { HeldKeyGuard } from "./held-key-guard";
import styles from "./popup.module.css";

export interface Placement {
  align?: "start" | "center" | "end";
  alignOffset?: number;
  side?: "top" | "bottom" | "left" | "right";
  sideOffset?: number;
  /** What the panel lies beside, if not its trigger. */
  anchor?: Element | RefObject<Element | null> | Pick<Element, "getBoundingClientRect">;
}

interface PopupProps {
  className?: string | undefined;
  children?: ReactNode;
}

interface PopupKind {
  /** Marks the element for styles and tests. */
  slot: string;
  className: string | undefined;
  placement: Required<Omit<Placement, "anchor">>;
  /** One goes on in it with the keyboard. */
  takesKeys?: boolean;
}

/** The panel of one of the headless kit's popups: placed beside its trigger, in a layer above the page. */
export function popupContent<Props extends PopupProps>(
  kit: {
    Portal: ComponentType<{ children: ReactNode }>;
    Positioner: ComponentType<Placement & PopupProps>;
    Popup: ComponentType<Props>;
  },
  { slot, className: ownClass, placement, takesKeys = false }: PopupKind,
) {
  return function PopupContent({
    align = placement.align,
    alignOffset = placement.alignOffset,
    side = placement.side,
    sideOffset = placement.sideOffset,
    anchor,
    className,
    ...popup
  }: Placement & Omit<Props, "className"> & PopupProps) {
    const props = { "data-slot": slot, className: clsx(ownClass, className), ...popup };
    return (
      <kit.Portal>
        <kit.Positioner {...{ align, alignOffset, side, sideOffset, anchor }} className={styles.layer}>
          <kit.Popup {...(props as unknown as Props)} />
          {takesKeys && <HeldKeyGuard />}
        </kit.Positioner>
      </kit.Portal>
    );
  };
}
