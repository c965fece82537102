/*
 * Lays out the canvas of one flow and chooses the tools around it. The designer goes into
 * DesignerContext, where views such as EndPointers find it without props, and drawHandle goes into
 * DrawHandleContext, so that connection dots become handles of React Flow. What is shown depends
 * on the manifest type, on whether the view mode is "block", and on a local switch for the
 * settings panel.
 */
import "@xyflow/react/dist/base.css";
import { Handle, Position, ReactFlowProvider } from "@xyflow/react";
import { type ReactNode, useState } from "react";
import type { DesignerStore } from "#/pages/designer/core/designer-store";
import { DesignerRoot } from "#/pages/designer/kit/designer-root";
import { DrawHandleContext } from "#/pages/designer/kit/handle-dot";
import { useValue } from "#/pages/kit/use-value";
import { AwaitedOrder } from "./controls/awaited-order";
import { CanvasControls } from "./controls/canvas-controls";
import { CanvasHead } from "./controls/canvas-head";
import { CanvasTools } from "./controls/canvas-tools";
import { SubflowViews } from "./controls/subflow-views";
import { DesignerContext } from "./designer-context";
import { EdgeGradients } from "./edges/edge-gradients";
import { EndPointers } from "./ends/end-pointers";
import { FlowSettings } from "./flow-settings/flow-settings";
import { NodeSurroundings } from "./nodes/node-surroundings";
import { Surface } from "./surface";
import styles from "./designer-canvas.module.css";

interface DesignerCanvasProps {
  readonly designer: DesignerStore;
}

/** The surface on which a flow is drawn and edited, with the tools of its kind. */
export function DesignerCanvas({ designer }: DesignerCanvasProps) {
  // A "flow" gets no end pointers, a "slotflow" gets neither a settings button nor the panel, and
  // a "subflow" also gets SubflowViews.
  const type = designer.flow.manifestType;
  // This is also the key of ReactFlowProvider: a change of mode mounts all within it anew, with a
  // fresh React Flow state. The settings switch is kept above the provider and therefore survives
  // the change.
  const showsBlock = useValue(designer.view.viewMode$) === "block";
  const [showsSettings, setShowsSettings] = useState(false);
  const toggleSettings = () => setShowsSettings(!showsSettings);
  return (
    <DesignerContext value={designer}>
      <DrawHandleContext value={drawHandle}>
        <DesignerRoot className={styles.root}>
          <ReactFlowProvider key={String(showsBlock)}>
            <EdgeGradients />
            <NodeSurroundings designer={designer}>
              {/* The Tab key comes to the tools before the nodes, of which there may be hundreds. */}
              <CanvasTools
                showsSettings={showsSettings}
                onSettings={type === "slotflow" ? undefined : toggleSettings}
              />
              {showsSettings && type !== "slotflow" && (
                <FlowSettings flow={designer.flow} onClose={toggleSettings} />
              )}
              <CanvasControls canArrange={!showsBlock} />
              {type === "subflow" && <SubflowViews />}
              {!showsBlock && <CanvasHead />}
              <Surface designer={designer} canArrange={!showsBlock} />
              {type !== "flow" && !showsBlock && <EndPointers />}
              {!showsBlock && <AwaitedOrder />}
            </NodeSurroundings>
          </ReactFlowProvider>
        </DesignerRoot>
      </DrawHandleContext>
    </DesignerContext>
  );
}

/** The dot of a handle, from which the canvas begins connections. */
function drawHandle(handle: {
  readonly id: string;
  readonly type: "target" | "source";
  readonly position: "left" | "right";
  readonly className: string;
}): ReactNode {
  // Position is taken out of the rest because the context speaks of plain "left" and "right",
  // while Handle wants the Position enum.
  const { position, ...rest } = handle;
  return <Handle {...rest} position={position === "left" ? Position.Left : Position.Right} />;
}
