/*
 * Draws a link of the canvas from two sources: React Flow passes its geometry and selection as
 * props, and the EdgeStore in its data tells kinds, muting and faults through cells. FlowEdge
 * turns these into a path and its strokes, and hands any fault to FaultMark, which stands at the
 * point that flowPath gives along with the path.
 */
import { BaseEdge, EdgeLabelRenderer, type EdgeProps } from "@xyflow/react";
import { type CSSProperties, memo, useMemo } from "react";
import { derive } from "#/base/cell";
import { shallowEqual } from "#/base/equality";
import { edgeGradientUrl, edgeKindColor } from "#/pages/designer/core/edge-kind";
import type { EdgeFault } from "#/pages/designer/core/graph/edge-fault";
import type { EdgeStore } from "#/pages/designer/core/graph/edge-store";
import { ErrorCircle } from "#/pages/designer/kit/error-circle";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import type { CanvasEdge } from "../canvas-elements";
import { useDesigner } from "../designer-context";
import { zoomLook } from "../nodes/detail-level";
import { flowPath } from "../wires/flow-path";
import styles from "./flow-edge.module.css";

/** A link, in the colours of what flows through it. */
export const FlowEdge = memo(function FlowEdge(props: EdgeProps<CanvasEdge>) {
  const { id, data, selected, sourceX, targetX } = props;
  // Data is optional for React Flow, but an edge of this type must carry its store here, or
  // drawing it throws.
  const { store } = data!;
  // One subscription for all of it: a flow may have thousands of links.
  const look = useValue(useMemo(() => derive(() => readLook(store), shallowEqual), [store]));
  const { path, x, y } = flowPath(props);
  // A selected link is 4 wide and lies on an underlay of 6, so that 1 shows on either side. With
  // just isNodeSelected it is 4 wide without the underlay.
  const width = selected || look.isNodeSelected ? 4 : 2;
  const farColor = { "--far-color": edgeKindColor(look.from) } as CSSProperties;
  return (
    <>
      {selected && <path d={path} className={styles.selected} strokeWidth={width + 2} />}
      <BaseEdge
        id={id}
        path={path}
        className={look.isMuted ? undefined : styles.colored}
        style={{
          ...farColor,
          stroke: look.isMuted ? undefined : edgeGradientUrl(look.from, look.to, sourceX > targetX),
          strokeWidth: `max(${width}px, var(--pixel))`, // nobody sees less than a pixel of the screen
          strokeDasharray: look.isConstant ? "5,5" : undefined,
        }}
      />
      {look.fault && <FaultMark fault={look.fault} x={x} y={y} />}
    </>
  );
});

/**
 * Must run inside derive, which tracks the cells read here. The object is new at each run, so
 * shallowEqual is what keeps a link from being drawn again when no field has changed.
 */
function readLook({ $, fault$ }: EdgeStore) {
  return {
    from: $.sourceKind.value,
    to: $.targetKind.value,
    isMuted: $.isMuted.value,
    isConstant: $.isConstant.value,
    isNodeSelected: $.nodeSelected.value,
    fault: fault$.value,
  };
}

interface FaultMarkProps {
  readonly fault: EdgeFault;
  readonly x: number;
  readonly y: number;
}

/** Says in the middle of a link what is wrong with it, also from far away. */
function FaultMark({ fault, x, y }: FaultMarkProps) {
  const t = useTranslate();
  // EdgeLabelRenderer puts the mark into an HTML layer outside the SVG that moves and zooms with
  // the canvas. Hence x and y are canvas coordinates, and the scale has to counter the zoom.
  const { zoom$ } = zoomLook(useDesigner());
  const scale$ = useMemo(() => derive(() => faultScale(zoom$.value)), [zoom$]);
  return (
    <EdgeLabelRenderer>
      <div
        className={styles.fault}
        style={{ transform: `translate(-50%, -50%) translate(${x}px, ${y}px) scale(${useValue(scale$)})` }}
      >
        <ErrorCircle message={t(fault)} />
      </div>
    </EdgeLabelRenderer>
  );
}

function faultScale(zoom: number): number {
  // The length on the canvas that covers one pixel of the screen: 4 at a zoom of 0.25.
  const pixel = 1 / zoom;
  // From near the mark grows with the canvas: a zoom of 2 gives a scale of 1. Down to a zoom of
  // 0.5 it keeps its size on the screen, with a scale of 2 there. Further out it is drawn at 0.8
  // of that size: a zoom of 0.25 gives 3.2.
  return pixel > 2 ? pixel * 0.8 : Math.max(1, pixel);
}
