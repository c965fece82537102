import clsx from "clsx";
import { type ReactNode, useRef, useState } from "react";
import { cell, type Writable } from "#/base/cell";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { useValue } from "#/pages/kit/use-value";
import { useWasSeen } from "#/pages/kit/use-was-seen";
import { watchHeight } from "./watch-height";
import styles from "./content-box.module.css";

interface ContentBoxProps {
  /** In pixels, where people have chosen it. Without it, the box is as high as what it holds. */
  readonly height$?: Writable<number | undefined>;
  /** How high what it holds will probably be, before that has been seen. */
  readonly unseenHeight?: number;
  /** Up to which the box grows by itself. */
  readonly maxHeight?: number;
  /** Tells something from far away too. */
  readonly isPicture?: boolean;
  readonly className?: string | undefined;
  readonly children: ReactNode;
}

const unset$ = cell<number | undefined>(undefined);

/**
 * Something large on a node. It is drawn when it comes into sight first. The wheel is its own while it has the focus, and
 * else the canvas's.
 */
export function ContentBox({
  height$,
  unseenHeight,
  maxHeight = 600,
  isPicture,
  className,
  children,
}: ContentBoxProps) {
  const box = useRef<HTMLDivElement>(null);
  const [isActive, setActive] = useState(false);
  const wasSeen = useWasSeen(box, true, 0);
  const height = useValue(height$ ?? unset$);
  return (
    <div
      ref={box}
      tabIndex={-1}
      className={clsx(
        styles.box,
        !isPicture && styles.small,
        height$ && styles.resizable,
        designerClasses.noDrag,
        designerClasses.noKey,
        isActive && designerClasses.noWheel,
        className,
      )}
      style={{
        height: height ?? (wasSeen ? undefined : unseenHeight),
        maxHeight: height === undefined ? maxHeight : undefined,
        containIntrinsicHeight: `auto ${unseenHeight ?? 200}px`,
      }}
      onPointerDown={
        height$ && (({ currentTarget }) => watchHeight(currentTarget, (next) => height$.set(next)))
      }
      onFocus={() => setActive(true)}
      onBlur={({ currentTarget, relatedTarget }) => setActive(currentTarget.contains(relatedTarget))}
    >
      {wasSeen && children}
    </div>
  );
}
