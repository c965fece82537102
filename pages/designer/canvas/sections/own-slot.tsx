import type { TaskBlockDesigner } from "#/pages/designer/blocks/task-block-designer";
import type { SlotDefinition } from "#/pages/designer/core/sections/slots-section-store";
import { useValue } from "#/pages/kit/use-value";
import { NodeCards } from "../nodes/node-frame";
import { MetadataRows } from "../nodes/settings/metadata-rows";

interface OwnSlotProps {
  readonly designer: TaskBlockDesigner;
  readonly definition: SlotDefinition;
}

/** All that the author of a task block says of a slot in it. */
export function OwnSlot({ designer, definition: { slotNodeId, icon } }: OwnSlotProps) {
  const node = useValue(designer.slots$).find(({ nodeId }) => nodeId === slotNodeId);
  const meta = designer.block.nodes.peek(slotNodeId);
  if (!node || !meta) return null;
  return (
    <>
      <MetadataRows fields={meta.manifest.$$} icon={icon} editable>
        {null}
      </MetadataRows>
      <NodeCards node={node} />
    </>
  );
}
