import type { CardMaker } from "#/pages/designer/core/designer-services";
import type { DesignerStore } from "#/pages/designer/core/designer-store";
import { foldedSides } from "#/pages/designer/core/sections/handle-entries";
import { createBlockCards } from "./block-cards";
import { Cards } from "./cards";
import { createEndCards } from "./end-cards";
import { createNodeCards } from "./node-cards";

/** Makes the cards of all that stands on the canvas of a designer. */
export function createDesignerCards(designer: DesignerStore): CardMaker {
  const { flow, services } = designer;
  // A block and the ends inside it show the same groups.
  const manifest = flow.manifestType === "subflow" ? flow.manifest : undefined;
  const folded = foldedSides(manifest?.$);
  return {
    ofNode: (node, block) => createNodeCards(designer, node, block),
    ofEnd: (node, end) => createEndCards(designer, node, end, folded[end]),
    ofSelf: (node) =>
      flow.manifestType === "subflow"
        ? createBlockCards({
            node,
            block: flow,
            packageMeta: flow.packageMeta,
            surroundings: services.handles,
            folded,
          })
        : new Cards(),
  };
}
