/*
 * Lists the slots of a node's block and pairs each definition with the flow that fills it, if
 * there is one. Definitions and filled slots are two separate values, matched by slotNodeId on
 * each render.
 */
import type { SlotsSectionStore } from "#/pages/designer/core/sections/slots-section-store";
import { useFirstRows } from "#/pages/designer/handles/rows/use-first-rows";
import { useRowKeys } from "#/pages/designer/handles/rows/use-row-keys";
import { SectionCard } from "#/pages/designer/handles/sections/section-card";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { useValue } from "#/pages/kit/use-value";
import type { SectionViewProps } from "./section-view";
import { SlotView } from "./slot-view";

/** The places in a node's block that flows of the user's own fill. */
export function SlotsSectionView({ node, section }: SectionViewProps) {
  // addSlot is called apart from its section, so it must not rely on this. It is absent where no
  // slots can be added.
  const { $, addSlot } = section as SlotsSectionStore;
  const words = useDesignerTexts();
  const all = useValue($.definitions);
  const [definitions, withMore] = useFirstRows(all);
  const filled = useValue($.filled);
  // SlotView keeps its open state under these keys. With the id itself as the key, renaming a slot
  // would mount its view anew and fold the settings. The keys cover all slots, also those not
  // drawn yet.
  const keys = useRowKeys(all.map(({ slotNodeId }) => slotNodeId));
  // With addSlot the card stays even when empty, as its button is the way to the first slot.
  if (definitions.length === 0 && !addSlot) return null;
  return (
    <SectionCard
      type="subflowSlots"
      icon="i-qlementine-icons:empty-slot-16"
      title={words("slots.title")}
      {...(addSlot && {
        actions: [{ title: words("slots.addSlot"), icon: "i-codicon:add", onClick: addSlot }],
      })}
    >
      {withMore(
        definitions.map((definition) => (
          <SlotView
            key={keys.get(definition.slotNodeId)}
            node={node}
            definition={definition}
            filled={filled.find(({ slotNodeId }) => slotNodeId === definition.slotNodeId)}
          />
        )),
      )}
    </SectionCard>
  );
}
