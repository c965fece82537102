import type { InputHandleDef } from "./handle-definition";

/** Names an input of the flow that encloses a node. */
export interface FlowInputReference {
  readonly input_handle: string;
}

/** Names an output of another node in the same flow. */
export interface NodeOutputReference {
  readonly node_id: string;
  readonly output_handle: string;
}

/** Where an output of a subflow or slotflow takes its value. */
export interface HandleOutputFrom {
  /** The output that is fed. */
  readonly handle: string;
  readonly from_flow?: readonly FlowInputReference[];
  readonly from_node?: readonly NodeOutputReference[];
}

/** Where an input of a node takes its value: a constant, other nodes, or the enclosing flow. */
export interface HandleInputFrom extends HandleOutputFrom {
  readonly value?: unknown;
  /** Changes that this node lays over the input's schema. */
  readonly schema_overrides?: unknown;
  readonly serialize_for_cache?: boolean;
}

/** Fills one slot of a node with a slotflow. */
export interface SlotProvider {
  /** The slot node inside the node's block. */
  readonly slot_node_id: string;
  /** "self::" and the slotflow's name. */
  readonly slotflow: string;
  /** Inputs that are added to those of the slot. */
  readonly inputs_def?: readonly InputHandleDef[];
  readonly inputs_from?: readonly HandleInputFrom[];
}

/** What fills a slot, when that is a slotflow. */
export function asSlotflowProvider(provider: Partial<SlotProvider> | undefined): SlotProvider | undefined {
  return provider?.slotflow === undefined ? undefined : (provider as SlotProvider);
}
