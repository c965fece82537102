import { useReactFlow } from "@xyflow/react";
import clsx from "clsx";
import {
  type KeyboardEvent,
  memo,
  type PointerEvent,
  type ReactNode,
  type Ref,
  useContext,
  useEffect,
} from "react";
import type { Writable } from "#/base/cell";
import type { XYPosition } from "#/pages/designer/core/geometry";
import type { CanvasNodeStore } from "#/pages/designer/core/graph/canvas-node-store";
import { useFirstRows } from "#/pages/designer/handles/rows/use-first-rows";
import { FaultBoundary } from "#/pages/kit/fault-boundary";
import { usePointerDrag } from "#/pages/kit/use-pointer-drag";
import { useValue } from "#/pages/kit/use-value";
import { SectionViewsContext, type SectionViewProps } from "../sections/section-view";
import styles from "./node-frame.module.css";

const nodeWidths = { least: 240, usual: 450 };

interface NodeFrameProps {
  readonly ref?: Ref<HTMLDivElement>;
  readonly store: Framed;
  readonly className?: string | undefined;
  /** What is worth a look from far away. */
  readonly mark?: "error" | "installing" | "unconnected" | undefined;
  readonly usualWidth?: number;
  readonly children: ReactNode;
}

/** Whatever has a place, a width, and can be selected. */
interface Framed {
  readonly selected$: CanvasNodeStore["selected$"];
  readonly ui: {
    readonly position$: Writable<XYPosition | undefined>;
    readonly contentWidth$: Writable<number | undefined>;
  };
}

/** The outline of what stands on the canvas. People make it wider at its sides. */
export function NodeFrame({
  ref,
  store,
  className,
  mark,
  usualWidth = nodeWidths.usual,
  children,
}: NodeFrameProps) {
  const width = Math.max(useValue(store.ui.contentWidth$) ?? usualWidth, nodeWidths.least);
  const startResize = useResize(store, usualWidth);
  return (
    <div
      ref={ref}
      className={clsx(styles.node, className)}
      style={{ width }}
      data-selected={useValue(store.selected$) || undefined}
      data-mark={mark}
      onKeyDown={keepArrows}
    >
      <div className={clsx(styles.side, styles.west)} data-side="west" onPointerDown={startResize} />
      {children}
      <div className={clsx(styles.side, styles.east)} data-side="east" onPointerDown={startResize} />
    </div>
  );
}

/** An arrow that leads from day to day in a calendar, or through a menu, doesn't move the node that has opened it. */
function keepArrows(event: KeyboardEvent): void {
  const isInPopup = !event.currentTarget.contains(event.target as Element);
  if (event.key.startsWith("Arrow") && (isInPopup || event.defaultPrevented)) event.stopPropagation();
}

/** The sections of a node, one below the other. Each input whose editor a package brings has one. */
export const NodeSections = memo(function NodeSections({ node }: { readonly node: CanvasNodeStore }) {
  useEffect(() => node.openSections(), [node]);
  const [sections, withMore] = useFirstRows(useValue(node.sections$));
  return withMore(
    sections.map((section) => (
      <NodeSection key={section.type + (section.id ?? "")} node={node} section={section} />
    )),
  );
});

/** One that comes or goes leaves the others as they are. */
const NodeSection = memo(function NodeSection(props: SectionViewProps) {
  const View = useContext(SectionViewsContext)[props.section.type];
  return (
    View && (
      <FaultBoundary>
        <View {...props} />
      </FaultBoundary>
    )
  );
});

/** The side that isn't dragged stays where it is. */
function useResize({ ui }: Framed, usualWidth: number) {
  const { getZoom } = useReactFlow();
  const start = usePointerDrag({
    onStart: (down: PointerEvent<HTMLElement>) => ({
      direction: down.currentTarget.dataset.side === "west" ? -1 : 1,
      width: Math.max(nodeWidths.least, ui.contentWidth$.peek() ?? usualWidth),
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
