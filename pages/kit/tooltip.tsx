import { Tooltip as Kit } from "@base-ui/react/tooltip";
import type { ComponentProps, ReactElement, ReactNode, RefObject } from "react";
import { shownLine } from "#/base/foreign-text/shown-line";
import { type Placement, popupContent } from "./popup-content";
import styles from "./popup.module.css";

const TooltipContent = popupContent<Omit<ComponentProps<typeof Kit.Popup>, "className">>(Kit, {
  slot: "tooltip-content",
  className: styles.tooltip,
  placement: { align: "center", alignOffset: 0, side: "top", sideOffset: 4 },
});

interface WithTooltipProps extends Placement {
  readonly label: string;
  /** The child is no control but a mark, which says nothing without its label: that comes almost at once. */
  readonly isMark?: boolean;
  readonly children: ReactElement;
}

const markDelay = () => (navigator.platform.includes("Mac") ? 150 : 50);

/** One control with a label that appears on hover and on keyboard focus. */
export function WithTooltip({ label, isMark = false, children, ...placement }: WithTooltipProps) {
  return (
    <Kit.Root onOpenChange={passEscapeOn}>
      <Kit.Trigger render={children} delay={isMark ? markDelay() : 400} />
      <TooltipContent {...placement}>{shownLine(label)}</TooltipContent>
    </Kit.Root>
  );
}

/** Words that came by themselves take no key from the dialog around them. */
function passEscapeOn(_isOpen: boolean, details: Kit.Root.ChangeEventDetails): void {
  if (details.reason === "escape-key") details.allowPropagation();
}

interface BubbleProps extends Placement {
  readonly anchor: Element | RefObject<Element | null>;
  readonly children: ReactNode;
}

/** Words beside an element, for as long as this is there. */
export function Bubble({ children, ...placement }: BubbleProps) {
  return (
    <Kit.Root open>
      <TooltipContent {...placement}>{children}</TooltipContent>
    </Kit.Root>
  );
}
