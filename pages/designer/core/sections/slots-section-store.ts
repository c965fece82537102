import { cell, derive, deriveWritable, type Readable, type Writable } from "#/base/cell";
import { deriveOwnedChildren } from "#/base/derive-children";
import { equalData } from "#/base/equality";
import { DisposableBag } from "#/base/lifetime";
import { fieldsOf } from "#/base/read-fields";
import type { InputHandleDef } from "#/pages/flow/model/handle-definition";
import { asSlotflowProvider, type SlotProvider } from "#/pages/flow/model/handle-link";
import { connectedHandles, type HandleSectionSource } from "./handle-section-source";
import { HandleSectionStore } from "./handle-section-store";
import type { SectionStore } from "./section-store";

/** A slot as the block of the node describes it. */
export interface SlotDefinition {
  readonly slotNodeId: string;
  readonly title: string | undefined;
  readonly icon: string | undefined;
  readonly description: string | undefined;
  readonly inputs: readonly InputHandleDef[];
}

/** A slot that a slotflow fills, with the inputs that the node adds to that. */
export class FilledSlot extends HandleSectionStore {
  readonly slotNodeId: string;

  constructor(slotNodeId: string, source: HandleSectionSource) {
    super("subflowSlots", source);
    this.slotNodeId = slotNodeId;
  }
}

type SlotsSource = Pick<
  HandleSectionSource,
  "role" | "showSettings$" | "translations" | "surroundings" | "uiState"
> & {
  readonly definitions$: Readable<readonly SlotDefinition[]>;
  /** As the node's manifest holds them. */
  readonly providers$: Writable<readonly SlotProvider[] | undefined>;
  /** The same with those links alone that lead somewhere. */
  readonly live$: Readable<readonly SlotProvider[] | undefined>;
  /** Lets the flow in a slot follow, which knows the inputs that the node adds by the same names. */
  readonly onDidRename?: (slotflow: string, name: string, newName: string) => void;
  /** Absent where the slots themselves can't be changed. */
  readonly addSlot?: () => void;
};

/** The slots of a node: places in its block that flows of the user's own fill. */
export class SlotsSectionStore implements SectionStore {
  readonly type = "subflowSlots";
  readonly $: {
    readonly definitions: Readable<readonly SlotDefinition[]>;
    readonly filled: Readable<readonly FilledSlot[]>;
  };
  readonly collapsed$: Writable<boolean>;
  readonly uiState$: SectionStore["uiState$"];
  /** What is wrong in a slot shows there, and doesn't mark the node. */
  readonly hasError$: Readable<boolean> = cell(false);
  readonly addSlot: (() => void) | undefined;

  readonly #source: SlotsSource;
  readonly #bag = new DisposableBag();

  constructor(source: SlotsSource) {
    const { cardCollapsed } = fieldsOf(source.uiState);
    this.#source = source;
    this.addSlot = source.addSlot;
    this.collapsed$ = cell(cardCollapsed === true);
    const { items$ } = this.#bag.add(
      deriveOwnedChildren(
        () => new Set((source.providers$.value ?? []).map(({ slot_node_id }) => slot_node_id)),
        (id) => this.#createSlot(id),
      ),
    );
    this.$ = { definitions: source.definitions$, filled: items$ };
    this.uiState$ = derive(() => {
      const states = items$.value.flatMap(({ slotNodeId, uiState$ }) =>
        uiState$.value ? [[slotNodeId, uiState$.value] as const] : [],
      );
      const state = {
        ...(this.collapsed$.value && { cardCollapsed: true }),
        ...(states.length > 0 && { slotHandlesUIState: Object.fromEntries(states) }),
      };
      return Object.keys(state).length > 0 ? state : undefined;
    }, equalData);
  }

  slot(slotNodeId: string): FilledSlot | undefined {
    return this.$.filled.peek().find((slot) => slot.slotNodeId === slotNodeId);
  }

  dispose(): void {
    this.#bag.dispose();
  }

  #createSlot(slotNodeId: string): FilledSlot {
    const { definitions$, live$, uiState, onDidRename, ...common } = this.#source;
    const { providers$ } = common;
    return new FilledSlot(slotNodeId, {
      ...common,
      slotNodeId,
      defs$: cell(undefined),
      additional: { defs$: this.#part(slotNodeId, "inputs_def"), setting$: cell(true) },
      inputsFrom$: this.#part(slotNodeId, "inputs_from"),
      slotHandleNames$: derive(
        () =>
          definitions$.value
            .find((slot) => slot.slotNodeId === slotNodeId)
            ?.inputs.map(({ handle }) => handle) ?? [],
      ),
      connected$: derive(() =>
        connectedHandles(live$.value?.find((slot) => slot.slot_node_id === slotNodeId)?.inputs_from),
      ),
      uiState: fieldsOf(fieldsOf(uiState).slotHandlesUIState)[slotNodeId],
      onDidRename(name, newName) {
        const provider = providers$.peek()?.find(({ slot_node_id }) => slot_node_id === slotNodeId);
        if (provider) onDidRename?.(provider.slotflow, name, newName);
      },
    });
  }

  /** One list of a slot's entry in the manifest. */
  #part<Key extends "inputs_def" | "inputs_from">(slotNodeId: string, key: Key): Writable<SlotProvider[Key]> {
    const { providers$ } = this.#source;
    const isMeant = ({ slot_node_id }: SlotProvider) => slot_node_id === slotNodeId;
    return deriveWritable(
      () => asSlotflowProvider(providers$.value?.find(isMeant))?.[key],
      (list) =>
        providers$.set(providers$.peek()?.map((slot) => (isMeant(slot) ? { ...slot, [key]: list } : slot))),
      equalData,
    );
  }
}
