import { MiniMap } from "@xyflow/react";
import clsx from "clsx";
import { DesignerStore } from "#/pages/designer/core/designer-store";
import { MiniButton } from "#/pages/designer/kit/mini-button";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { useValue } from "#/pages/kit/use-value";
import { useAnyDesigner } from "../designer-context";
import { interactiveMode$ } from "../interactive-mode";
import styles from "./canvas-controls.module.css";

/** The canvas kit's own colours end with the canvas, and without any the map is black. */
const mapColours = {
  bgColor: "transparent",
  maskColor: "color-mix(in srgb, var(--fill-5) 50%, transparent)",
  nodeColor: "var(--fill-6)",
};

interface CanvasToolsProps {
  readonly showsSettings?: boolean;
  /** Absent where the canvas has none in this corner. */
  readonly onSettings?: (() => void) | undefined;
}

/** How people move on the canvas, a map of it, and the settings of the flow. */
export function CanvasTools({ showsSettings = false, onSettings }: CanvasToolsProps) {
  const words = useDesignerTexts();
  const designer = useAnyDesigner();
  const { miniMapExpanded$ } = designer.view;
  const isSubflow = designer instanceof DesignerStore && designer.flow.manifestType === "subflow";
  const showsMap = useValue(miniMapExpanded$) === true;
  const mode = useValue(interactiveMode$);
  const isMouse = mode === "mouse";

  function toggleMap(): void {
    miniMapExpanded$.set(showsMap ? undefined : true);
    if (showsSettings) onSettings?.(); // both want the same corner
  }

  return (
    <div className={clsx(styles.controls, styles.right)}>
      {!showsMap && (
        <MiniButton
          label={words(`interactiveMode.${mode}`)}
          icon={isMouse ? "i-hugeicons:mouse-01" : "i-carbon:touch-1"}
          onClick={() => interactiveMode$.set(isMouse ? "touchpad" : "mouse")}
        />
      )}
      <MiniButton
        label={words("miniMap")}
        icon={showsMap ? "i-codicon:screen-normal" : "i-codicon:map"}
        aria-pressed={showsMap}
        onClick={toggleMap}
      />
      {!showsMap && onSettings && (
        <MiniButton
          label={words(isSubflow ? "subflowSettings.title" : "flowSettings.title")}
          icon="i-codicon:settings"
          aria-pressed={showsSettings}
          onClick={onSettings}
        />
      )}
      {showsMap && <MiniMap pannable zoomable className={styles.map} {...mapColours} />}
    </div>
  );
}
