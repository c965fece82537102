import type { SectionMaker } from "#/pages/designer/core/designer-services";
import type { DesignerStore } from "#/pages/designer/core/designer-store";
import { foldedSides } from "#/pages/designer/core/sections/handle-entries";
import { createBlockSections } from "./block-sections";
import { createEndSections } from "./end-sections";
import { createNodeSections } from "./node-sections";
import { Sections } from "./sections";

/** Makes the sections of all that stands on the canvas of a designer. */
export function createDesignerSections(designer: DesignerStore): SectionMaker {
  const { flow, services } = designer;
  // A block and the ends inside it show the same groups.
  const manifest = flow.manifestType === "subflow" ? flow.manifest : undefined;
  const folded = foldedSides(manifest?.$);
  return {
    ofNode: (node, block) => createNodeSections(designer, node, block),
    ofEnd: (node, end) => createEndSections(designer, node, end, folded[end]),
    ofSelf: (node) =>
      flow.manifestType === "subflow"
        ? createBlockSections({
            node,
            block: flow,
            packageMeta: flow.packageMeta,
            surroundings: services.handles,
            folded,
          })
        : new Sections(),
  };
}
