/*
 * Draws what stands on a node while its block is being installed or can't be found: an icon, a
 * message, and a disabled dot for each output that links still name. Those outputs are read from
 * the edges of the flow and not from the block, so the list follows as links come and go. When it
 * changes, the canvas is asked to measure the node again, because its handles have moved.
 */
import { useUpdateNodeInternals } from "@xyflow/react";
import { useEffect, useMemo, useState } from "react";
import { derive } from "#/base/cell";
import { sameItems } from "#/base/equality";
import { shownLine } from "#/base/foreign-text/shown-line";
import { toCanvasHandleId } from "#/pages/designer/core/canvas-ids";
import { firstRows } from "#/pages/designer/core/first-rows";
import type { NodeProblem as Problem, NodeStore } from "#/pages/designer/core/graph/node-store";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { HandleDot } from "#/pages/designer/kit/handle-dot";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { useDesigner } from "../designer-context";
import { comingHeight } from "./stand-in-layout";
import styles from "./node-problem.module.css";

interface NodeProblemProps {
  readonly node: NodeStore;
  readonly problem: Problem;
}

/** Stands in place of the sections while the node's block isn't there. */
export function NodeProblem({ node, problem }: NodeProblemProps) {
  const [t, words] = [useTranslate(), useDesignerTexts()];
  // Only a node that waits for its block gets a minimum height, worked out from its meta and the
  // number of wanted outputs. With another problem nothing sets one here.
  const isComing = problem === "installing";
  const outputs = useWantedOutputs(node);
  return (
    <div
      className={styles.problem}
      style={{ minHeight: isComing ? comingHeight(node.meta, outputs.length) : undefined }}
      data-problem={problem}
      role="status"
    >
      <i
        className={`${isComing ? "i-ic:sharp-file-download" : "i-material-symbols:warning-rounded"} ${styles.icon} ${designerClasses.nodeDragHandle}`}
        aria-hidden
      />
      {isComing ? words("installing") : t("errorNode.blockNotFound")}
      {outputs.map((name) => (
        <div key={name} className={`${styles.output} ${designerClasses.nodeDragHandle}`}>
          {shownLine(name)}
          <HandleDot id={toCanvasHandleId(name)} type="output" kind="error" disabled />
        </div>
      ))}
    </div>
  );
}

/** What other nodes still take from here, so that their links have an end. */
function useWantedOutputs(node: NodeStore): readonly string[] {
  const { edges } = useDesigner();
  const measure = useUpdateNodeInternals();
  // Each run builds a new array, so the lists are compared by their items. Otherwise a change to
  // an unrelated edge would pass for a new list in the effect below, which compares by identity.
  const outputs$ = useMemo(
    () =>
      derive(() => {
        const sources = Array.from(edges.values(), ({ connection }) => connection.source);
        // A source without a node_id adds an empty list, which flatMap drops. Several links may
        // leave one output: a, b and a again become a and b in the Set, so that keys and handle
        // ids stay unique.
        const own = sources.flatMap((source) =>
          "node_id" in source && source.node_id === node.nodeId ? source.output_handle : [],
        );
        return firstRows([...new Set(own)]);
      }, sameItems),
    [edges, node],
  );
  const outputs = useValue(outputs$);
  // The canvas measures new nodes by itself, and takes one that is measured before the others for the whole flow.
  const [first] = useState(outputs);
  useEffect(() => {
    if (outputs !== first) measure(node.elementId);
  }, [measure, node, outputs, first]);
  return outputs;
}
