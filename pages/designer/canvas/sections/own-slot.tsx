/*
 * Lets the author of a task block edit one slot: its id, the rest of its metadata and its running
 * settings, with the sections of the slot's node below. The changes go to the manifest fields of
 * the slot's meta, except for the id, which renameSlot changes on the block.
 */
import type { TaskBlockDesigner } from "#/pages/designer/blocks/task-block-designer";
import { nodeIdRefusal } from "#/pages/designer/core/edits/rename-node";
import type { SlotDefinition } from "#/pages/designer/core/sections/slots-section-store";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { NodeSections } from "../nodes/node-frame";
import { MetadataRows } from "../nodes/settings/metadata-rows";
import { NameSetting } from "../nodes/settings/name-setting";
import { RunningRows } from "../nodes/settings/running-rows";
import styles from "./slot-view.module.css";

/** What stands for a slot without an icon. */
const slotIcon = ":qlementine-icons:empty-slot-16:";

interface OwnSlotProps {
  readonly designer: TaskBlockDesigner;
  readonly definition: SlotDefinition;
}

/** All that the author of a task block says of a slot in it. */
export function OwnSlot({ designer, definition: { slotNodeId, icon } }: OwnSlotProps) {
  const [t, words] = [useTranslate(), useDesignerTexts()];
  const { block, slots$ } = designer;
  // The node comes from the designer and the meta from the block, both looked up by the slot's id.
  // If either is absent, nothing is drawn; the hooks have all run by then, as React needs.
  const node = useValue(slots$).find(({ nodeId }) => nodeId === slotNodeId);
  const meta = block.nodes.peek(slotNodeId);
  if (!node || !meta) return null;
  const fields = meta.manifest.$$;
  // Gives a translated reason when nodeIdRefusal finds one, and else its empty result as it is.
  // The present id goes along as the third argument, beside the one that is asked for.
  const refuse = (id: string) => {
    const refusal = nodeIdRefusal(block, id, slotNodeId);
    return refusal && t(refusal, { name: id });
  };
  return (
    <div className={styles.own}>
      <div className={styles.settings}>
        <MetadataRows editable fields={fields} icon={icon ?? slotIcon} isLast={false}>
          <NameSetting
            label={words("flowEditor.node.id")}
            field="node_id"
            name={slotNodeId}
            readOnly={false}
            refuse={refuse}
            onRename={(id) => block.renameSlot(slotNodeId, id)}
          />
        </MetadataRows>
        <RunningRows editable timeout$={fields.timeout} />
      </div>
      <NodeSections node={node} />
    </div>
  );
}
