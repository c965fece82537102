import clsx from "clsx";
import {
  type KeyboardEvent,
  type PointerEvent as ReactPointerEvent,
  useEffect,
  useLayoutEffect,
  useRef,
} from "react";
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
  className?: string;
  /** `before` is where the divider was when the user took hold of it. */
  onChange: (offset: number, before: number) => void;
}

export function ResizeHandle({
  label,
  offset,
  direction = "horizontal",
  inverse = false,
  className,
  onChange,
}: ResizeHandleProps) {
  const latest = useRef({ offset, onChange });
  useLayoutEffect(() => {
    latest.current = { offset, onChange };
  });
  const endDrag = useRef<() => void>(undefined);
  useEffect(() => () => endDrag.current?.(), []);

  function startDrag(down: ReactPointerEvent<HTMLDivElement>): void {
    const divider = down.currentTarget;
    const positionOf = (event: { clientX: number; clientY: number }) =>
      direction === "horizontal" ? event.clientX : event.clientY;
    const start = { position: positionOf(down), offset: latest.current.offset };
    const drag = (move: PointerEvent) => {
      const distance = positionOf(move) - start.position;
      latest.current.onChange(start.offset + (inverse ? -distance : distance), start.offset);
    };
    const end = () => {
      divider.classList.remove("is-active");
      removeEventListener("pointermove", drag);
      removeEventListener("pointerup", end);
      removeEventListener("pointercancel", end);
      endDrag.current = undefined;
    };
    divider.classList.add("is-active");
    addEventListener("pointermove", drag);
    addEventListener("pointerup", end);
    addEventListener("pointercancel", end);
    endDrag.current = end;
  }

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
