/*
 * Draws the node that stands for the inputs of the flow or for its outputs, told apart by its id
 * alone. From far away it gets a label in addition to its frame, and the frame is marked as long
 * as no edge leads to it.
 */
import { useMemo } from "react";
import { derive } from "#/base/cell";
import type { CanvasNodeStore } from "#/pages/designer/core/graph/canvas-node-store";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { useValue } from "#/pages/kit/use-value";
import { useDesigner } from "../designer-context";
import { zoomLook } from "./detail-level";
import { NodeSections, NodeFrame } from "./node-frame";
import { NodeLabel } from "./node-label";

/** What the flow itself takes or gives. */
export function EndNode({ node }: { readonly node: CanvasNodeStore }) {
  const words = useDesignerTexts();
  const designer = useDesigner();
  const isInput = node.nodeId === "input";
  const detail = useValue(zoomLook(designer).detail$);
  // An edge from an input of the flow has "input_handle" in its source, and one to an output has a
  // target without a node id. One such edge is enough for the whole node.
  const isConnected$ = useMemo(
    () =>
      derive(() =>
        Array.from(designer.edges.values()).some(({ connection: { source, target } }) =>
          isInput ? "input_handle" in source : target.nodeId === undefined,
        ),
      ),
    [designer, isInput],
  );
  const isConnected = useValue(isConnected$);
  return (
    <>
      {detail !== "full" && (
        <NodeLabel>
          <i className={isInput ? "i-carbon:port-input" : "i-carbon:port-output"} aria-hidden />
          {words(isInput ? "inputHandleEditor.title" : "outputHandleEditor.title")}
        </NodeLabel>
      )}
      <NodeFrame store={node} mark={isConnected ? undefined : "unconnected"}>
        <NodeSections node={node} />
      </NodeFrame>
    </>
  );
}
