import clsx from "clsx";
import { useReactFlow } from "@xyflow/react";
import { memo, type PointerEvent, type ReactNode, useContext, useEffect } from "react";
import type { CanvasNodeStore } from "#/pages/designer/core/graph/canvas-node-store";
import { usePointerDrag } from "#/pages/kit/use-pointer-drag";
import { useValue } from "#/pages/kit/use-value";
import { SectionViewsContext } from "../sections/section-view";
import styles from "./node-frame.module.css";

export const nodeWidths = { least: 240, usual: 450 };

interface NodeFrameProps {
  readonly node: CanvasNodeStore;
  readonly head: ReactNode;
  readonly children?: ReactNode;
  readonly className?: string;
}

/** A node with its cards. People make it wider at its sides. */
export const NodeFrame = memo(function NodeFrame({ node, head, children, className }: NodeFrameProps) {
  useEffect(() => node.openCards(), [node]);
  const width = Math.max(useValue(node.ui.contentWidth$) ?? nodeWidths.usual, nodeWidths.least);
  const sections = useValue(node.sections$);
  const views = useContext(SectionViewsContext);
  const startResize = useResize(node);
  return (
    <div
      className={clsx(styles.node, className)}
      style={{ width }}
      data-selected={useValue(node.selected$) || undefined}
    >
      <div className={clsx(styles.side, styles.west)} data-side="west" onPointerDown={startResize} />
      {head}
      {sections.map((section) => {
        const View = views[section.type];
        return View && <View key={section.type + (section.id ?? "")} node={node} section={section} />;
      })}
      {children}
      <div className={clsx(styles.side, styles.east)} data-side="east" onPointerDown={startResize} />
    </div>
  );
});

/** The side that isn't dragged stays where it is. */
function useResize({ ui }: CanvasNodeStore) {
  const { getZoom } = useReactFlow();
  const start = usePointerDrag({
    onStart: (down: PointerEvent<HTMLElement>) => ({
      direction: down.currentTarget.dataset.side === "west" ? -1 : 1,
      width: ui.contentWidth$.peek() ?? nodeWidths.usual,
      position: ui.position$.peek() ?? { x: 0, y: 0 },
    }),
    onMove: ({ x }, { direction, width, position }) => {
      const next = Math.max(nodeWidths.least, width + (direction * x) / getZoom());
      ui.contentWidth$.set(next);
      if (direction < 0) ui.position$.set({ x: position.x + width - next, y: position.y });
    },
  });
  return (down: PointerEvent<HTMLElement>) => {
    // The canvas must not drag the node meanwhile.
    down.stopPropagation();
    start(down);
  };
}
