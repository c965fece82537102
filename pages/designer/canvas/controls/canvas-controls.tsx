/*
 * Fills the zoom controls with what fits the view and adds a button that lays the flow out anew.
 * Both close the settings first, and both use one look, chosen by whether the canvas can be
 * arranged.
 */
import { useReactFlow } from "@xyflow/react";
import { relayout } from "#/pages/designer/core/edits/relayout";
import { MiniButton } from "#/pages/designer/kit/mini-button";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { useDesigner } from "../designer-context";
import { fitBlockLook, fitLook } from "../view-limits";
import { ZoomControls } from "./zoom-controls";

/** Brings the flow into view, and into order where there is something to order. */
export function CanvasControls({ canArrange }: { readonly canArrange: boolean }) {
  const words = useDesignerTexts();
  const designer = useDesigner();
  const fit = canArrange ? fitLook : fitBlockLook;
  const { fitView } = useReactFlow();
  return (
    <ZoomControls
      fit={() => {
        designer.closeSettings();
        // Read at the press without subscribing, so selecting draws nothing anew here. With two
        // nodes selected the view fits those two. With none, no empty list of nodes is passed on.
        const selected = designer.selected$.peek().map(({ elementId }) => ({ id: elementId }));
        return { ...fit, ...(selected.length > 0 && { nodes: selected }) };
      }}
    >
      <MiniButton
        label={words("optimize")}
        icon="i-codicon:type-hierarchy-sub"
        disabled={!designer.editable || !canArrange}
        onClick={() => {
          designer.closeSettings();
          relayout(designer);
          // The nodes have their new places once they are drawn.
          requestAnimationFrame(() => void fitView(fit));
        }}
      />
    </ZoomControls>
  );
}
