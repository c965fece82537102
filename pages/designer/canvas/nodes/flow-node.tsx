import { useUpdateNodeInternals } from "@xyflow/react";
import clsx from "clsx";
import { useEffect, useMemo, useRef } from "react";
import { derive } from "#/base/cell";
import { shallowEqual } from "#/base/equality";
import type { NodeStore } from "#/pages/designer/core/graph/node-store";
import { RunningBorder } from "#/pages/designer/kit/running-border";
import { useValue } from "#/pages/kit/use-value";
import { EmptyNodeHint } from "./empty-node-hint";
import { NodeDescription } from "./node-description";
import { NodeFloatBar } from "./node-float-bar";
import { NodeSections, NodeFrame } from "./node-frame";
import { NodeHead } from "./node-head";
import { NodeProblem } from "./node-problem";
import { NodeProgress } from "./node-progress";
import { NodeStandIn } from "./node-stand-in";
import { NodeStatus } from "./node-status";
import { useNear } from "./use-near";
import frameStyles from "./node-frame.module.css";

/** A node that does something. */
export function FlowNode({ node }: { readonly node: NodeStore }) {
  const frame = useRef<HTMLDivElement>(null);
  // One subscription for all of it: a flow may have thousands of nodes.
  const look = useValue(useMemo(() => derive(() => readLook(node), shallowEqual), [node]));
  const { isSkipped, isSelected, problem, status } = look;
  // Being selected counts as being in use here, and having a problem as waiting.
  const isNear = useNear(frame, { isWaiting: problem !== undefined, isInUse: isSelected });
  const measure = useUpdateNodeInternals();
  // The canvas measures new nodes by itself, and brings all of them into view when it has. Later on it must be told: a node
  // may keep its size while its handles come.
  const isMeasured = useRef(false);
  // The first run only notes that the node is there. Later ones follow a change of nearness or
  // problem, both of which exchange what is in the frame.
  useEffect(() => {
    if (isMeasured.current) measure(node.elementId);
    isMeasured.current = true;
  }, [isNear, measure, node, problem]);
  // Installing wins over an error: a node with both is marked "installing". Any other problem is
  // marked as an error, even if hasError is false.
  const mark = problem === "installing" ? problem : look.hasError || problem ? "error" : undefined;
  return (
    <>
      {isSelected && <NodeFloatBar node={node} />}
      {!isSelected && (isSkipped || status !== "idle") && <NodeStatus node={node} />}
      <RunningBorder isRunning={status === "running"} variant="gradient" />
      <NodeFrame ref={frame} store={node} mark={mark} className={clsx(isSkipped && frameStyles.skipped)}>
        {status !== "idle" && <NodeProgress run={node.run} />}
        {isNear ? (
          <>
            <NodeHead node={node} />
            {problem ? <NodeProblem node={node} problem={problem} /> : <EmptyNodeHint node={node} />}
            <NodeSections node={node} />
          </>
        ) : (
          <NodeStandIn node={node} />
        )}
      </NodeFrame>
      {isNear && <NodeDescription text$={node.meta.manifest.$$.description} isSelected={isSelected} />}
    </>
  );
}

/**
 * Each run makes a new object, so the cell above compares field by field. Compared by identity, it
 * would draw the node again whenever one of these cells made it run. What is added here must
 * therefore be a plain value, or keep its identity.
 */
function readLook({ meta, selected$, hasError$, problem$, run }: NodeStore) {
  return {
    isSkipped: meta.manifest.$.ignore.value === true,
    isSelected: selected$.value,
    hasError: hasError$.value,
    problem: problem$.value,
    status: run.status$.value,
  };
}
