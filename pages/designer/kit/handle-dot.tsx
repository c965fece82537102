import clsx from "clsx";
import { createContext, type CSSProperties, type ReactNode, useContext } from "react";
import { edgeKindColor, type EdgeKind } from "#/pages/designer/core/edge-kind";
import styles from "./handle-dot.module.css";

interface CanvasHandleProps {
  readonly id: string;
  readonly type: "target" | "source";
  readonly position: "left" | "right";
  readonly className: string;
}

/** Draws the element from which the canvas begins connections. Elsewhere a dot is only a dot. */
export const DrawHandleContext = createContext((handle: CanvasHandleProps): ReactNode => {
  const { id, type, className } = handle;
  return <span data-id={id} data-type={type} className={className} />;
});

interface HandleDotProps {
  /** The handle's id on the canvas. */
  readonly id: string;
  readonly type: "input" | "output";
  /** On which side of its node it sits, if not where its type belongs. */
  readonly position?: "left" | "right";
  readonly kind?: EdgeKind | undefined;
  readonly active?: boolean;
  readonly hasData?: boolean;
  readonly disabled?: boolean;
  readonly className?: string;
}

/** Where the connections of a handle end. */
export function HandleDot(props: HandleDotProps) {
  const { id, type, position = type === "input" ? "left" : "right", kind } = props;
  const drawHandle = useContext(DrawHandleContext);
  const style = kind && ({ "--bg": edgeKindColor(kind) } as CSSProperties);
  return (
    <span
      className={clsx(styles.wrapper, styles[position], props.disabled && styles.disabled, props.className)}
      style={style}
    >
      {drawHandle({
        id,
        type: type === "input" ? "target" : "source",
        position,
        className: clsx(styles.handle, props.active && styles.active, props.hasData && styles.hasData),
      })}
    </span>
  );
}
