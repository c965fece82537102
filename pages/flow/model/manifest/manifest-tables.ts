import { isRecord } from "#/base/is-record";
import { fieldsOf, textOf } from "#/base/read-fields";
import type { ManifestType } from "../package-files";
import {
  boolean,
  data,
  either,
  filledText,
  flag,
  type Format,
  type Formats,
  list,
  number,
  oneOf,
  positiveNumber,
  prose,
  record,
  text,
  version,
} from "./format";
import {
  conditionCases,
  defaultCondition,
  groupedInputDefs,
  groupedOutputDefs,
  inputDef,
  inputsFrom,
  outputDef,
  outputsFrom,
  slotProviders,
} from "./handle-formats";

/** What runs a task block. */
type ExecutorConfig =
  | { readonly name: "shell" }
  | { readonly name: "nodejs" | "python"; readonly options: ScriptOptions }
  | { readonly name: string; readonly options: Readonly<Record<string, unknown>> };

interface ScriptOptions {
  /** The script, relative to the folder of the manifest. */
  readonly entry?: string;
  readonly language?: string;
  readonly source?: string;
  readonly function?: string;
  /** Run in a process of its own. */
  readonly spawn?: boolean;
}

const scriptOptions = record<ScriptOptions>({
  entry: text,
  language: text,
  source: text,
  function: text,
  spawn: flag,
});

const executor: Format<ExecutorConfig> = {
  fields: { name: text, options: scriptOptions },
  read(value) {
    const { name, options } = fieldsOf(value);
    if (name === "shell") return { name };
    if (typeof name !== "string" || !isRecord(options)) return undefined;
    return name === "nodejs" || name === "python"
      ? { name, options: scriptOptions.read(options)! }
      : { name, options };
  },
};

/** How wide a new node of the block is. */
const blockUi = record<{ readonly default_width?: number }>({ default_width: number });

const scriptBlockFields = {
  timeout: number,
  ui: blockUi,
  inputs_def: groupedInputDefs,
  outputs_def: groupedOutputDefs,
  /** The module that draws the block's node. */
  render: text,
};

const blockFields = {
  title: text,
  description: prose,
  icon: text,
  ...scriptBlockFields,
  /** Whether a node may add inputs of its own. A definition is the pattern that all of them follow. */
  additional_inputs: either(boolean, inputDef),
  additional_inputs_def: list(inputDef),
  additional_outputs: either(boolean, outputDef),
  additional_outputs_def: list(outputDef),
  private: boolean,
  long_running: boolean,
};

const flowFields = { title: text, icon: text, description: prose };

/** The version of each package that the package uses, by its name. Empty for one that isn't written as a text. */
const dependencies: Format<Readonly<Record<string, string>>> = {
  entry: { read: (pinned) => (pinned === undefined ? undefined : (textOf(pinned) ?? "")) },
  read(value) {
    if (!isRecord(value)) return undefined;
    const others = Object.entries(value).filter(([name, pinned]) => name !== "self" || !pinned);
    return Object.fromEntries(others.map(([name, pinned]) => [name, textOf(pinned) ?? ""]));
  },
};

const packageFields = {
  name: text,
  displayName: text,
  icon: text,
  description: prose,
  version,
  scripts: record<{ readonly bootstrap?: string }>({ bootstrap: text }),
  dependencies,
  platform: list(data),
  releaseType: oneOf(["project", "package"]),
  releaseNotes: prose,
  repository: text,
  contributes: record<Contributes>({
    input_widgets: record<InputWidgets>({ render: filledText, widgets: list(widget()) }, "render"),
  }),
  is_template: boolean,
  hide_source: boolean,
  /** The names of the blocks in the order in which the package presents them. */
  ui: record<{ readonly blocks?: readonly string[] }>({ blocks: list(text) }),
};

interface Contributes {
  readonly input_widgets?: InputWidgets;
}

/** Editors for values that a package brings. */
interface InputWidgets {
  readonly render: string;
  readonly widgets?: readonly InputWidget[];
}

interface InputWidget {
  readonly name: string;
  readonly label?: unknown;
  readonly json_schema?: unknown;
}

function widget(): Format<InputWidget> {
  return {
    read: (value) => (textOf(fieldsOf(value).name) ? (value as InputWidget) : undefined),
  };
}

/** The fields of each kind of manifest file. */
export const manifestTables = {
  package: packageFields,
  flow: flowFields,
  subflow: { ...blockFields, outputs_from: outputsFrom, forward_previews: list(text) },
  task: { ...blockFields, executor },
  slotflow: { ...flowFields, outputs_from: outputsFrom },
} satisfies Readonly<Record<ManifestType, Formats>>;

const nodeFields = {
  /** Any text. What an id may be, `nodeIdRefusal` tells. */
  title: text,
  description: prose,
  icon: text,
  timeout: number,
  /** How much the node counts in the progress of its subflow. */
  progress_weight: positiveNumber,
  inputs_from: inputsFrom,
  /** The node is skipped. */
  ignore: boolean,
  inputs_def: list(inputDef),
  outputs_def: list(outputDef),
};

/** The fields of each kind of node. */
export const nodeTables = {
  /** `task` names a shared block; a node with a script of its own has an inline block there. */
  task: { ...nodeFields, task: blockName(), slots: slotProviders },
  subflow: { ...nodeFields, subflow: text, slots: slotProviders },
  slot: nodeFields,
  value: { ...nodeFields, values: list(inputDef) },
  condition: nodeFields,
} satisfies Readonly<Record<string, Formats>>;

export type NodeType = keyof typeof nodeTables;

/** The blocks that stand inside a node, each under a key of its own. */
export const inlineBlockTables = {
  task: { ...scriptBlockFields, additional_inputs: boolean, additional_outputs: boolean, executor },
  slot: blockFields,
  condition: { cases: conditionCases, default: defaultCondition },
} satisfies Readonly<Record<string, Formats>>;

export type InlineBlockType = keyof typeof inlineBlockTables;

function blockName(): Format<string> {
  return { read: (value) => (typeof value === "string" && value !== "" ? value : undefined) };
}
