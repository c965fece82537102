import { useReactFlow } from "@xyflow/react";
import { useState } from "react";
import type { XYPosition } from "#/pages/designer/core/geometry";
import { freePlace, placeBetweenEnds } from "#/pages/designer/core/layout/place-nodes";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { Button } from "#/pages/kit/button";
import { useDesigner } from "../designer-context";
import { AddNodeMenu } from "../menus/add-node-menu";
import { fitLook } from "../view-limits";

/** Of a node that nobody has made wider. */
const halfWidth = 225;
/** So much of a new node shows at least. */
const roomBelow = 150;
/**
 * Two windows may show the same part of a flow and add the same at the same time. Each has a middle of its own, which
 * tells the two nodes apart.
 */
const aside = { x: randomStep(), y: randomStep() };

/** Adds a node in the middle of what people see of the canvas. */
export function AddNodeButton() {
  const words = useDesignerTexts();
  const designer = useDesigner();
  const { screenToFlowPosition, flowToScreenPosition, setCenter, getZoom } = useReactFlow();
  const [adding, setAdding] = useState<{ readonly at: XYPosition; readonly makeRoom?: () => void }>();

  /** The first node of all comes between the ends. */
  function openBetweenEnds(): boolean {
    const [first, last] = [...designer.ends.values()].map(({ ui }) => ui.position$);
    const places = placeBetweenEnds(first?.peek(), last?.peek());
    if (!places || designer.nodes.$.peek().size > 0) return false;
    const { x, y } = places.node;
    const makeRoom = () => {
      last!.set(places.last);
      void setCenter(x + halfWidth, y + halfWidth, { zoom: getZoom(), duration: fitLook.duration });
    };
    setAdding({ at: flowToScreenPosition({ x: x + aside.x, y: y + aside.y }), makeRoom });
    return true;
  }

  async function openIn(canvas: Element): Promise<void> {
    if (openBetweenEnds()) return;
    const { left, top, bottom, width, height } = canvas.getBoundingClientRect();
    const middle = screenToFlowPosition({ x: left + width / 2, y: top + height / 2 });
    const placed = [designer.nodes, designer.ends, designer.comments].flatMap((nodes) =>
      [...nodes.values()].flatMap(({ ui, measured$ }) => {
        const position = ui.position$.peek();
        return position ? { position, measured: measured$.peek() } : [];
      }),
    );
    const place = freePlace({ x: middle.x - halfWidth + aside.x, y: middle.y - 100 + aside.y }, placed);
    const isHidden = flowToScreenPosition(place).y > bottom - roomBelow;
    if (isHidden) await setCenter(place.x + halfWidth, place.y, { zoom: getZoom() });
    setAdding({ at: flowToScreenPosition(place) });
  }

  return (
    <>
      <Button
        icon="i-hugeicons:add-01"
        onClick={({ currentTarget }) => void openIn(currentTarget.closest(`.${designerClasses.root}`)!)}
      >
        {words("contextMenu.addNode")}
      </Button>
      {adding && <AddNodeMenu at={adding.at} onAdd={adding.makeRoom} onClose={() => setAdding(undefined)} />}
    </>
  );
}

/** A few pixels, in tenths. */
function randomStep(): number {
  return Math.round(Math.random() * 200) / 10;
}
