import { derive, deriveWritable, type Readable, type Writable } from "#/base/cell";
import { equalData } from "#/base/equality";
import type { HandleGroup, InputHandleDef } from "../handle-definition";
import type { HandleInputFrom, SlotProvider } from "../handle-link";
import type { ManifestOf } from "../manifest/manifest";
import { type FlowEnds, FlowLikeMeta } from "./flow-like-meta";
import type { NodeMeta } from "./node-meta";
import type { PackageMeta } from "./package-meta";

/** Where a slotflow is used. */
export interface SlotUse {
  /** The node that has the slot. */
  readonly node: NodeMeta;
  /** The slot inside that node's block. */
  readonly slotNode: NodeMeta;
}

/**
 * A flow that fills a slot of one node. Its inputs and outputs are those of the slot, with the inputs that the node adds;
 * without such a node it has none.
 */
export class SlotflowMeta extends FlowLikeMeta<"slotflow"> {
  /** How a node names it. */
  readonly slotflowRefName: string;
  readonly $: FlowEnds & {
    readonly use: Readable<SlotUse | undefined>;
    readonly groupedInputHandleDefs: Readable<readonly (InputHandleDef | HandleGroup)[] | undefined>;
    readonly handleInputsFrom: Readable<readonly HandleInputFrom[] | undefined>;
  };
  readonly $$: {
    /** The inputs that the node adds. They stand in the node's own manifest, as the links to them do. */
    readonly additionalInputDefs: Writable<readonly InputHandleDef[] | undefined>;
    readonly additionalInputsFrom: Writable<readonly HandleInputFrom[] | undefined>;
  };

  constructor(packageMeta: PackageMeta, manifest: ManifestOf<"slotflow">) {
    super(packageMeta, manifest);
    this.slotflowRefName = `self::${this.manifestName}`;
    const use = derive(() => packageMeta.slotUses$.value.get(this.slotflowRefName));
    const slot = () => use.value?.slotNode.$;
    const additionalInputDefs = this.#providerField("inputs_def", use);
    const additionalInputsFrom = this.#providerField("inputs_from", use);
    this.$$ = { additionalInputDefs, additionalInputsFrom };
    this.$ = {
      use,
      groupedInputHandleDefs: derive(() => {
        const block = slot()?.blockMeta.value;
        return block?.blockType === "slot" ? block.manifest.$.inputs_def.value : undefined;
      }),
      inputHandleDefs: derive(
        () => withOthers(slot()?.allInputHandleDefs.value, additionalInputDefs.value),
        equalData,
      ),
      outputHandleDefs: derive(() => slot()?.allOutputHandleDefs.value),
      handleInputsFrom: derive(() => {
        const { node, slotNode } = use.value ?? {};
        const slots = node?.$.slotProviders.value;
        const own = slots?.find(({ slot_node_id }) => slot_node_id === slotNode?.nodeId);
        return withOthers(slot()?.handleInputsFrom.value, own?.inputs_from);
      }, equalData),
    };
  }

  #providerField<Key extends "inputs_def" | "inputs_from">(
    key: Key,
    use$: Readable<SlotUse | undefined>,
  ): Writable<SlotProvider[Key]> {
    const slots$ = (use: SlotUse | undefined) => {
      const node = use?.node.manifest;
      return node?.nodeType === "task" || node?.nodeType === "subflow" ? node.$$.slots : undefined;
    };
    return deriveWritable<SlotProvider[Key]>(
      () => {
        const use = use$.value;
        const slots = slots$(use)?.value;
        return slots?.find((slot) => slot.slot_node_id === use?.slotNode.nodeId)?.[key];
      },
      (value) => {
        const use = use$.peek();
        const slots = slots$(use);
        slots?.set(
          slots
            .peek()
            ?.map((slot) => (slot.slot_node_id === use?.slotNode.nodeId ? { ...slot, [key]: value } : slot)),
        );
      },
      equalData,
    );
  }
}

/** Both lists, where the first one's handles come first and count. */
function withOthers<Entry extends { readonly handle: string }>(
  first: readonly Entry[] | undefined,
  second: readonly Entry[] | undefined,
): readonly Entry[] | undefined {
  if (!first?.length || !second?.length) return first?.length ? first : second;
  const handles = new Set(first.map(({ handle }) => handle));
  return [...first, ...second.filter(({ handle }) => !handles.has(handle))];
}
