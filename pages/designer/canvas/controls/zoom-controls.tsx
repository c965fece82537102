/*
 * Draws the buttons that zoom and fit a canvas, followed by those that the caller adds. React Flow
 * does the moving, while the zoom that switches the buttons off comes from a cell of the designer.
 * What to fit is asked at each press, so the caller can answer with what is selected just then.
 */
import { type FitViewOptions, useReactFlow } from "@xyflow/react";
import clsx from "clsx";
import type { ReactNode } from "react";
import { MiniButton } from "#/pages/designer/kit/mini-button";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { useValue } from "#/pages/kit/use-value";
import { useAnyDesigner } from "../designer-context";
import { zoomLook } from "../nodes/detail-level";
import { zoomLimits } from "../view-limits";
import styles from "./canvas-controls.module.css";

interface ZoomControlsProps {
  /** Asked when people want to see everything. */
  readonly fit: () => FitViewOptions;
  /**
   * Further buttons for the same group, drawn after the three that are here.
   */
  readonly children?: ReactNode;
}

/** Brings what stands on a canvas closer, further away, or into view. */
export function ZoomControls({ fit, children }: ZoomControlsProps) {
  const words = useDesignerTexts();
  const { fitView, zoomIn, zoomOut } = useReactFlow();
  // Subscribed to, so a button goes off as its limit is reached and comes back when the zoom
  // changes.
  const zoom = useValue(zoomLook(useAnyDesigner()).zoom$);
  return (
    <div className={clsx(styles.controls, styles.left)}>
      <MiniButton
        label={words("zoomIn")}
        icon="i-codicon:add"
        disabled={zoom >= zoomLimits.maxZoom}
        onClick={() => void zoomIn()}
      />
      <MiniButton
        label={words("zoomOut")}
        icon="i-codicon:remove"
        disabled={zoom <= zoomLimits.minZoom}
        onClick={() => void zoomOut()}
      />
      <MiniButton label={words("fitView")} icon="i-codicon:screen-full" onClick={() => void fitView(fit())} />
      {children}
    </div>
  );
}
