import { useUpdateNodeInternals } from "@xyflow/react";
import clsx from "clsx";
import { useEffect, useRef } from "react";
import type { NodeStore } from "#/pages/designer/core/graph/node-store";
import { RunningBorder } from "#/pages/designer/kit/running-border";
import { useValue } from "#/pages/kit/use-value";
import { useDesigner } from "../designer-context";
import { zoomLook } from "./detail-level";
import { EmptyNodeHint } from "./empty-node-hint";
import { NodeDescription } from "./node-description";
import { NodeFloatBar } from "./node-float-bar";
import { NodeCards, NodeFrame } from "./node-frame";
import frameStyles from "./node-frame.module.css";
import { NodeHead } from "./node-head";
import { NodeProblem } from "./node-problem";
import { NodeProgress } from "./node-progress";
import { NodeStandIn } from "./node-stand-in";
import { NodeStatus } from "./node-status";
import { useNear } from "./use-near";

/** A node that does something. */
export function FlowNode({ node }: { readonly node: NodeStore }) {
  const frame = useRef<HTMLDivElement>(null);
  const isNear = useNear(frame);
  const isSkipped = useValue(node.meta.manifest.$.ignore);
  const isSelected = useValue(node.selected$);
  const hasError = useValue(node.hasError$);
  const problem = useValue(node.problem$);
  const isRunning = useValue(node.run.status$) === "running";
  const pixel = useValue(zoomLook(useDesigner()).pixel$);
  const measure = useUpdateNodeInternals();
  useEffect(() => {
    if (isNear) measure(node.canvasId);
  }, [isNear, measure, node]);
  const mark = problem === "installing" ? problem : hasError || problem ? "error" : undefined;
  return (
    <>
      {isSelected ? <NodeFloatBar node={node} /> : <NodeStatus node={node} />}
      <RunningBorder isRunning={isRunning} scale={pixel} variant="gradient" />
      <NodeFrame ref={frame} store={node} mark={mark} className={clsx(isSkipped && frameStyles.skipped)}>
        <NodeProgress run={node.run} />
        {isNear ? (
          <>
            <NodeHead node={node} />
            {problem ? <NodeProblem node={node} problem={problem} /> : <EmptyNodeHint node={node} />}
            <NodeCards node={node} />
          </>
        ) : (
          <NodeStandIn node={node} />
        )}
      </NodeFrame>
      {isNear && <NodeDescription text$={node.meta.manifest.$$.description} isSelected={isSelected} />}
    </>
  );
}
