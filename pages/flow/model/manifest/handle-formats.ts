/*
 * Builds the formats for inputs, outputs, their links, slots and condition cases out of smaller
 * ones. A record doesn't read when a field named after its table doesn't, and a list leaves such a
 * record out, so one bad link costs itself and not its neighbours. The constants are used as the
 * module loads, so each must stand below those it is built from.
 */
import { recordOf } from "#/base/read-fields";
import {
  type ConditionExpression,
  type ConditionHandleDef,
  conditionOperators,
  type DefaultConditionHandleDef,
} from "../condition";
import type { HandleGroup, InputHandleDef, JsonSchema, OutputHandleDef } from "../handle-definition";
import type {
  FlowInputReference,
  HandleInputFrom,
  HandleOutputFrom,
  NodeOutputReference,
  SlotProvider,
} from "../handle-link";
import { boolean, data, either, filledText, type Format, list, oneOf, record, text } from "./format";

// The order of the fields is the order in which new records are written.

const executor = oneOf(["nodejs", "python"]);
const schema: Format<JsonSchema> = { read: recordOf };

/**
 * `value` takes data as it is, so `value: null` is kept and differs from no value at all.
 */
export const inputDef = record<InputHandleDef>(
  {
    handle: text,
    description: text,
    json_schema: schema,
    kind: text,
    value: data,
    nullable: boolean,
    schema_overrides: data,
    executor_name: executor,
  },
  "handle",
);

export const outputDef = record<OutputHandleDef>(
  {
    handle: text,
    description: text,
    json_schema: schema,
    kind: text,
    nullable: boolean,
    executor_name: executor,
  },
  "handle",
);

const group = record<HandleGroup>({ group: text, collapsed: boolean }, "group");

/** Only a block's own lists have groups. */
export const groupedInputDefs = list(either(inputDef, group));
/**
 * `{ group: "More" }` has no handle, so it fails as an output and then reads as a group.
 */
export const groupedOutputDefs = list(either(outputDef, group));

const fromFlow = list(record<FlowInputReference>({ input_handle: text }, "input_handle"));
/**
 * A link needs both keys to read, but `node_id` alone is its name, so two links from one node
 * share that name.
 */
const fromNode = list(
  record<NodeOutputReference>({ node_id: text, output_handle: text }, "node_id", "output_handle"),
);

export const inputsFrom = list(
  record<HandleInputFrom>(
    {
      handle: text,
      value: data,
      schema_overrides: data,
      serialize_for_cache: boolean,
      from_flow: fromFlow,
      from_node: fromNode,
    },
    "handle",
  ),
);

export const outputsFrom = list(
  record<HandleOutputFrom>({ handle: text, from_flow: fromFlow, from_node: fromNode }, "handle"),
);

export const slotProviders = list(
  record<SlotProvider>(
    {
      slot_node_id: filledText,
      slotflow: filledText,
      inputs_def: list(inputDef),
      inputs_from: inputsFrom,
    },
    "slot_node_id",
    "slotflow",
  ),
);

/**
 * An unknown operator drops the whole expression, while the case around it still reads.
 */
const expressions = list(
  record<ConditionExpression>(
    { input_handle: filledText, operator: oneOf(conditionOperators), value: data },
    "input_handle",
    "operator",
  ),
);

export const conditionCases = list(
  record<ConditionHandleDef>(
    { handle: text, description: text, logical: oneOf(["AND", "OR"]), expressions },
    "handle",
  ),
);

export const defaultCondition = record<DefaultConditionHandleDef>(
  { handle: text, description: text },
  "handle",
);
