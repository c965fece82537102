import { useReactFlow } from "@xyflow/react";
import clsx from "clsx";
import { relayout } from "#/pages/designer/core/edits/relayout";
import { MiniButton } from "#/pages/designer/kit/mini-button";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { useValue } from "#/pages/kit/use-value";
import { useDesigner } from "../designer-context";
import { fitBlockLook, fitLook, zoomLimits } from "../view-limits";
import styles from "./canvas-controls.module.css";

/** Brings the flow into view, and into order where there is something to order. */
export function CanvasControls({ canArrange }: { readonly canArrange: boolean }) {
  const t = useDesignerTexts();
  const designer = useDesigner();
  const fit = canArrange ? fitLook : fitBlockLook;
  const { fitView, zoomIn, zoomOut } = useReactFlow();
  const zoom = useValue(designer.view.viewport$)?.zoom ?? 1;
  function fitSelected(): void {
    designer.closeSettings();
    const selected = designer.selected$.peek().map(({ canvasId }) => ({ id: canvasId }));
    void fitView({ ...fit, ...(selected.length > 0 && { nodes: selected }) });
  }
  return (
    <div className={clsx(styles.controls, styles.left)}>
      <MiniButton
        label={t("zoomIn")}
        icon="i-codicon:add"
        disabled={zoom >= zoomLimits.maxZoom}
        onClick={() => void zoomIn()}
      />
      <MiniButton
        label={t("zoomOut")}
        icon="i-codicon:remove"
        disabled={zoom <= zoomLimits.minZoom}
        onClick={() => void zoomOut()}
      />
      <MiniButton label={t("fitView")} icon="i-codicon:screen-full" onClick={fitSelected} />
      <MiniButton
        label={t("optimize")}
        icon="i-codicon:type-hierarchy-sub"
        disabled={!designer.editable || !canArrange}
        onClick={() => {
          designer.closeSettings();
          relayout(designer);
          // The nodes have their new places once they are drawn.
          requestAnimationFrame(() => void fitView(fit));
        }}
      />
    </div>
  );
}
