import { derive, type Readable } from "#/base/cell";
import { equalData } from "#/base/equality";
import type { SlotDefinition } from "#/pages/designer/core/sections/slots-section-store";
import type { SharedBlockMeta } from "#/pages/flow/model/package/shared-block";

/** The places in a block that flows of the user's own may fill. */
export function slotDefinitions$(block: SharedBlockMeta): Readable<readonly SlotDefinition[]> {
  return derive(
    () =>
      [...block.nodes.values()].flatMap(({ nodeId, manifest, $ }) =>
        manifest.nodeType === "slot"
          ? {
              slotNodeId: nodeId,
              title: $.title.value,
              icon: $.icon.value,
              description: $.description.value,
              inputs: $.allInputHandleDefs.value ?? [],
            }
          : [],
      ),
    equalData,
  );
}
