import { BaseEdge, type EdgeProps, getBezierPath } from "@xyflow/react";
import { memo } from "react";
import { edgeGradientUrl } from "#/pages/designer/core/edge-kind";
import { useValue } from "#/pages/kit/use-value";
import type { CanvasEdge } from "../canvas-elements";

/** A link, in the colours of what flows through it. */
export const FlowEdge = memo(function FlowEdge(props: EdgeProps<CanvasEdge>) {
  const { id, data, selected, sourceX, targetX } = props;
  const { $ } = data!.store;
  const [from, to] = [useValue($.sourceKind), useValue($.targetKind)];
  const isMuted = useValue($.isMuted);
  const isNodeSelected = useValue($.nodeSelected);
  const [path] = getBezierPath(props);
  const width = selected || isNodeSelected ? 4 : 2;
  return (
    <>
      {selected && (
        <path
          d={path}
          fill="none"
          stroke="var(--brand-highlight)"
          strokeWidth={width + 2}
          pointerEvents="none"
        />
      )}
      <BaseEdge
        id={id}
        path={path}
        style={{
          stroke: isMuted ? undefined : edgeGradientUrl(from, to, sourceX > targetX),
          strokeWidth: width,
          strokeDasharray: useValue($.isConstant) ? "5,5" : undefined,
        }}
      />
    </>
  );
});
