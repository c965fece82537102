import { useReactFlow } from "@xyflow/react";
import { useState } from "react";
import type { XYPosition } from "#/pages/designer/core/geometry";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { freePlace } from "#/pages/designer/core/layout/place-nodes";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { Button } from "#/pages/kit/button";
import { useDesigner } from "../designer-context";
import { AddNodeMenu } from "../menus/add-node-menu";

/** Adds a node in the middle of what people see of the canvas. */
export function AddNodeButton() {
  const t = useDesignerTexts();
  const designer = useDesigner();
  const { screenToFlowPosition, flowToScreenPosition } = useReactFlow();
  const [at, setAt] = useState<XYPosition>();

  function placeIn(canvas: Element): XYPosition {
    const { left, top, width, height } = canvas.getBoundingClientRect();
    const middle = screenToFlowPosition({ x: left + width / 3, y: top + height / 3 });
    const placed = [designer.nodes, designer.ends, designer.comments].flatMap((nodes) =>
      [...nodes.values()].flatMap(({ ui, measured$ }) => {
        const position = ui.position$.peek();
        return position ? { position, measured: measured$.peek() } : [];
      }),
    );
    return flowToScreenPosition(freePlace(middle, placed));
  }

  return (
    <>
      <Button
        icon="i-hugeicons:add-01"
        onClick={({ currentTarget }) => setAt(placeIn(currentTarget.closest(`.${designerClasses.root}`)!))}
      >
        {t("contextMenu.addNode")}
      </Button>
      {at && <AddNodeMenu at={at} onClose={() => setAt(undefined)} />}
    </>
  );
}
