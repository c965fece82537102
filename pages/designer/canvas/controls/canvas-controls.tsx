import { MiniMap, useReactFlow } from "@xyflow/react";
import clsx from "clsx";
import { relayout } from "#/pages/designer/core/edits/relayout";
import { MiniButton } from "#/pages/designer/kit/mini-button";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { useValue } from "#/pages/kit/use-value";
import { useDesigner } from "../designer-context";
import { interactiveMode$ } from "../interactive-mode";
import styles from "./canvas-controls.module.css";

const fit = { padding: 0.15, duration: 150, maxZoom: 1 };

/** Brings the flow into view, and into order. */
export function CanvasControls() {
  const t = useDesignerTexts();
  const designer = useDesigner();
  const { fitView, zoomIn, zoomOut } = useReactFlow();
  function fitSelected(): void {
    designer.closeSettings();
    const selected = designer.selected$.peek().map(({ canvasId }) => ({ id: canvasId }));
    void fitView({ ...fit, ...(selected.length > 0 && { nodes: selected }) });
  }
  return (
    <div className={clsx(styles.controls, styles.left)}>
      <MiniButton label={t("zoomIn")} icon="i-codicon:add" onClick={() => void zoomIn()} />
      <MiniButton label={t("zoomOut")} icon="i-codicon:remove" onClick={() => void zoomOut()} />
      <MiniButton label={t("fitView")} icon="i-codicon:screen-full" onClick={fitSelected} />
      <MiniButton
        label={t("optimize")}
        icon="i-codicon:type-hierarchy-sub"
        disabled={!designer.editable}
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

/** How people move on the canvas, and a map of it. */
export function CanvasTools() {
  const t = useDesignerTexts();
  const { miniMapExpanded$ } = useDesigner().view;
  const showsMap = useValue(miniMapExpanded$) === true;
  const mode = useValue(interactiveMode$);
  const isMouse = mode === "mouse";
  return (
    <div className={clsx(styles.controls, styles.right)}>
      {!showsMap && (
        <MiniButton
          label={t(`interactiveMode.${mode}`)}
          icon={isMouse ? "i-hugeicons:mouse-01" : "i-carbon:touch-1"}
          onClick={() => interactiveMode$.set(isMouse ? "touchpad" : "mouse")}
        />
      )}
      <MiniButton
        label={t("miniMap")}
        icon={showsMap ? "i-codicon:screen-normal" : "i-codicon:map"}
        aria-pressed={showsMap}
        onClick={() => miniMapExpanded$.set(showsMap ? undefined : true)}
      />
      {showsMap && <MiniMap pannable zoomable className={styles.map} />}
    </div>
  );
}
