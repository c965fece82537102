/*
 * Works out the outputs of a project's block from its YAML files. runBlock starts a task or a
 * subflow; a flow is then followed backwards from its outputs, link by link, to the nodes they
 * need. Each node is handled by its kind, and nested subflows come back through the same methods,
 * sharing one depth counter. Throughout, a missing key means that an output gave nothing, whereas
 * null is a value like others.
 */
import { parse } from "yaml";
import { chosenCase, type ConditionCase } from "./condition";

export type Values = Readonly<Record<string, unknown>>;

/** Where an input or output takes its value. */
interface Link {
  /**
   * The fixed value counts only when both lists of sources are empty.
   */
  readonly handle: string;
  readonly value?: unknown;
  readonly from_flow?: readonly { readonly input_handle: string }[];
  readonly from_node?: readonly { readonly node_id: string; readonly output_handle: string }[];
}

interface Def {
  readonly handle?: string;
  readonly value?: unknown;
}

interface Block {
  readonly inputs_def?: readonly Def[];
  readonly outputs_def?: readonly Def[];
}

interface FlowNode extends Block {
  readonly node_id: string;
  readonly ignore?: boolean;
  readonly inputs_from?: readonly Link[];
  readonly values?: readonly Def[];
  readonly conditions?: {
    readonly cases?: readonly ConditionCase[];
    readonly default?: { readonly handle: string };
  };
  readonly task?: string | Block;
  readonly subflow?: string;
  readonly slot?: Block;
  readonly slots?: readonly {
    readonly slot_node_id: string;
    readonly slotflow: string;
    readonly inputs_from?: readonly Link[];
  }[];
}

interface Flow extends Block {
  readonly nodes?: readonly FlowNode[];
  readonly outputs_from?: readonly Link[];
}

type RunPackageBlock = (packageName: string, blockName: string, inputs: Values) => Values;

/** Works out what a slot gives for its inputs. */
type FillSlot = (slotNodeId: string, inputs: Values) => Values;

/**
 * Subflows may nest 30 deep; entering the 31st throws, which ends a flow that contains itself
 * before the call stack overflows.
 */
const greatestDepth = 30;

/**
 * Walks the flows of a project as they are saved. A node runs when somebody needs its outputs. Outputs that a condition
 * didn't choose give nothing, and neither do the nodes that wait for them. Scripts aren't run: they hand their inputs on.
 */
export class FlowRun {
  readonly #files: ReadonlyMap<string, string>;
  readonly #runPackageBlock: RunPackageBlock;
  #depth = 0;

  /** Files by path. */
  constructor(files: ReadonlyMap<string, string>, runPackageBlock: RunPackageBlock) {
    this.#files = files;
    this.#runPackageBlock = runPackageBlock;
  }

  /** What a block of the project gives, by output. Fails with a text for the user. */
  runBlock(name: string, inputs: Values): Values {
    // A run that threw has skipped its decrements, so the count may still be high from the last
    // call.
    this.#depth = 0;
    // A task wins over a subflow of the same name. An empty task file counts too, as it is read as
    // an empty block.
    if (this.#read(`tasks/${name}/task.zv.yaml`)) return this.#runTask(`self::${name}`, inputs);
    return this.#runSubflow(`self::${name}`, inputs, () => ({}));
  }

  #runSubflow(resourceName: string, inputs: Values, fillSlot: FillSlot): Values {
    const name = resourceName.replace(/^self::/, "");
    const flow = this.#read(`subflows/${name}/subflow.zv.yaml`);
    if (!flow) throw new Error(`There is no block "${name}" in the project`);
    if (++this.#depth > greatestDepth) throw new Error("The flow uses itself without an end");
    // The slots inside this flow are filled by whoever uses it, so the caller's fillSlot goes
    // along.
    const outputs = this.#runFlow(flow, withDefaults(flow, inputs), fillSlot);
    this.#depth--;
    return outputs;
  }

  #runFlow(flow: Flow, inputs: Values, fillSlot: FillSlot): Values {
    const nodes = new Map(flow.nodes?.map((node) => [node.node_id, node]));
    // Keeps what each node gave, so a node runs once per run of the flow however many links ask
    // for it. The "running" mark must be set before the node runs, because resolving its inputs
    // can lead back here.
    const outputs = new Map<string, Values | "running">();
    const outputsOf = (id: string): Values => {
      const known = outputs.get(id);
      if (known === "running") throw new Error(`The node "${id}" waits for itself`);
      if (known) return known;
      outputs.set(id, "running");
      const node = nodes.get(id);
      // An ignored node, or an id that the flow doesn't have, gives nothing, as an output that
      // wasn't chosen does.
      const given = node && !node.ignore ? this.#runNode(node, resolve, fillSlot) : {};
      outputs.set(id, given);
      return given;
    };
    /** Nothing when the link has sources that all give nothing. */
    const resolve = ({
      value,
      from_flow = [],
      from_node = [],
    }: Link): { readonly value: unknown } | undefined => {
      // Building this list runs every linked node, even when an earlier source already has a
      // value. Sources from the flow come first.
      const sources = [
        ...from_flow.map((source) => [inputs, source.input_handle] as const),
        ...from_node.map((source) => [outputsOf(source.node_id), source.output_handle] as const),
      ];
      // A link without sources always yields an object, even around undefined, so it never holds
      // its node back.
      if (sources.length === 0) return { value };
      // Asks for the key and not for its value, so a source that gives null still wins over later
      // ones.
      const [found, handle = ""] = sources.find(([values, name]) => Object.hasOwn(values, name)) ?? [];
      return found && { value: found[handle] };
    };
    const results = (flow.outputs_from ?? []).flatMap((link) => {
      const found = resolve(link);
      return found ? [[link.handle, found.value] as const] : [];
    });
    return Object.fromEntries(results);
  }

  #runNode(
    node: FlowNode,
    resolve: (link: Link) => { readonly value: unknown } | undefined,
    fillSlot: FillSlot,
  ): Values {
    const valuesOf = (links: readonly Link[] = []) => {
      const entries = links.map((link) => [link.handle, resolve(link)] as const);
      // One link that gives nothing stops the whole node. An undefined value doesn't: it is only
      // left out below, so that a default can take its place.
      if (entries.some(([, found]) => !found)) return undefined;
      return Object.fromEntries(
        entries.flatMap(([name, found]) => (found!.value === undefined ? [] : [[name, found!.value]])),
      );
    };
    // Comes before the inputs are resolved, since a node of fixed values needs none.
    if (node.values) return withDefaults({ inputs_def: node.values }, {});
    const inputs = valuesOf(node.inputs_from);
    if (!inputs) return {};
    if (node.conditions) {
      const chosen = chosenCase(node.conditions.cases ?? [], inputs) ?? node.conditions.default?.handle;
      // The value that a condition passes on is its first declared input, whatever the order of
      // the links. Without declarations it is the first input that has a value.
      const first = node.inputs_def?.[0]?.handle ?? Object.keys(inputs)[0] ?? "";
      return chosen ? { [chosen]: inputs[first] } : {};
    }
    if (node.slot) return fillSlot(node.node_id, withDefaults(node.slot, inputs));
    if (node.subflow) {
      // Called while the inner flow runs, but the slot's own links are resolved in the flow that
      // holds this node. Inputs given at the slot win over those of the same name. Slots within
      // the slotflow itself give nothing.
      return this.#runSubflow(node.subflow, inputs, (slotNodeId, given) => {
        const slot = node.slots?.find((each) => each.slot_node_id === slotNodeId);
        const name = slot?.slotflow.replace(/^self::/, "");
        const flow = this.#read(`slotflows/${name}/slotflow.zv.yaml`);
        return flow ? this.#runFlow(flow, { ...valuesOf(slot?.inputs_from), ...given }, () => ({})) : {};
      });
    }
    return typeof node.task === "string" ? this.#runTask(node.task, inputs) : handOn(node.task, inputs);
  }

  #runTask(resourceName: string, inputs: Values): Values {
    // "array::join" becomes the package "array" and the block "join"; "self" stands for the
    // project.
    const [packageName = "", blockName = ""] = resourceName.split("::");
    if (packageName === "self") return handOn(this.#read(`tasks/${blockName}/task.zv.yaml`), inputs);
    return this.#runPackageBlock(packageName, blockName, inputs);
  }

  #read(path: string): Flow | undefined {
    const text = this.#files.get(`/app/workspace/${path}`);
    // Undefined means that there is no such file, while an empty one gives an empty flow. Callers
    // rely on the difference.
    return text === undefined ? undefined : ((parse(text) as Flow | null) ?? {});
  }
}

function withDefaults({ inputs_def = [] }: Block, inputs: Values): Values {
  const defaults = inputs_def.flatMap(({ handle, value }) =>
    handle && value !== undefined ? [[handle, value]] : [],
  );
  // Given inputs come last and win, null included: a default of Ann with a given Al leaves Al.
  return { ...(Object.fromEntries(defaults) as Values), ...inputs };
}

/** Each output gives the input of its name, or else all inputs. */
function handOn(block: Block | undefined, inputs: Values): Values {
  if (!block) throw new Error("The block of a node is missing");
  const given = withDefaults(block, inputs);
  const outputs = block.outputs_def?.flatMap(({ handle }) => handle ?? []) ?? [];
  return Object.fromEntries(outputs.map((name) => [name, Object.hasOwn(given, name) ? given[name] : given]));
}
