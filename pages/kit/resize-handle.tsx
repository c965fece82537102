import clsx from "clsx";
import type { KeyboardEvent } from "react";
import { usePointerDrag } from "./use-pointer-drag";
import styles from "./resize-handle.module.css";

/** How far a press of an arrow key moves the divider. */
const keyStep = 16;

interface ResizeHandleProps {
  /** What it parts, for screen readers. */
  label: string;
  /** Where the divider is now; a drag reports this plus how far the pointer has moved. */
  offset: number;
  direction?: "horizontal" | "vertical";
  /** The panel lies behind the divider, so that it grows when the pointer moves back. */
  inverse?: boolean;
  /** How much larger than its own pixels the place is drawn. */
  zoom?: number;
  className?: string;
  /** `before` is where the divider was when the user took hold of it. */
  onChange: (offset: number, before: number) => void;
}

export function ResizeHandle({
  label,
  offset,
  direction = "horizontal",
  inverse = false,
  zoom = 1,
  className,
  onChange,
}: ResizeHandleProps) {
  const startDrag = usePointerDrag({
    onStart({ currentTarget: divider }) {
      divider.classList.add("is-active");
      return { divider, before: offset };
    },
    onMove({ x, y }, { before }) {
      const way = (direction === "horizontal" ? x : y) / zoom;
      onChange(before + (inverse ? -way : way), before);
    },
    onEnd: (_, { divider }) => divider.classList.remove("is-active"),
  });

  function moveByKey(event: KeyboardEvent): void {
    const [back, on] = direction === "horizontal" ? ["ArrowLeft", "ArrowRight"] : ["ArrowUp", "ArrowDown"];
    if (event.key !== back && event.key !== on) return;
    event.preventDefault();
    onChange(offset + ((event.key === on) === inverse ? -keyStep : keyStep), offset);
  }

  return (
    <div
      role="separator"
      tabIndex={0}
      aria-label={label}
      aria-orientation={direction === "horizontal" ? "vertical" : "horizontal"}
      aria-valuenow={Math.round(offset)}
      className={clsx(
        styles.divider,
        direction === "horizontal" ? "is-vertical" : "is-horizontal",
        className,
      )}
      onPointerDown={startDrag}
      onKeyDown={moveByKey}
    />
  );
}
