import { cell, type Readable } from "#/base/cell";
import type { Formats } from "./format";
import { ManifestRecord } from "./manifest-record";
import { type InlineBlockType, inlineBlockTables, nodeTables, type NodeType } from "./manifest-tables";
import type { RecordSource } from "./record-source";

type InlineBlockOf<Type> = Type extends InlineBlockType
  ? ManifestRecord<(typeof inlineBlockTables)[Type]>
  : undefined;

const inlineBlockKeys = { task: "task", slot: "slot", condition: "conditions" } as const;

/** The keys that tell what a node is, in the order in which they count. */
const typesOfKeys = [
  ["subflow", "subflow"],
  ["slot", "slot"],
  ["values", "value"],
  ["conditions", "condition"],
] as const;

function nodeTypeOf(source: RecordSource): NodeType {
  return typesOfKeys.find(([key]) => source.has(key))?.[1] ?? "task";
}

/** One node of a flow, a subflow, a slotflow or a task block. */
class TypedNodeManifest<Type extends NodeType> extends ManifestRecord<(typeof nodeTables)[Type]> {
  readonly nodeId: string;
  readonly nodeType: Type;
  /** The block that the node brings itself; nothing when it uses a shared one. */
  readonly block$: Readable<InlineBlockOf<Type> | undefined>;

  readonly #block$ = cell<ManifestRecord<Formats> | undefined>(undefined);

  constructor(nodeId: string, nodeType: Type, source: RecordSource) {
    super(nodeTables[nodeType], source);
    this.nodeId = nodeId;
    this.nodeType = nodeType;
    this.block$ = this.#block$ as Readable<InlineBlockOf<Type> | undefined>;
    this.#rebindBlock();
  }

  override rebind(source: RecordSource): void {
    super.rebind(source);
    this.#rebindBlock();
  }

  #rebindBlock(): void {
    const type = this.nodeType as InlineBlockType;
    const key = Object.hasOwn(inlineBlockKeys, type) ? inlineBlockKeys[type] : undefined;
    const source = key && this.source.recordAt(key);
    const block = this.#block$.peek();
    if (source && block) block.rebind(source);
    else this.#block$.set(source && new ManifestRecord<Formats>(inlineBlockTables[type], source));
  }
}

/** Tell the kinds apart by `nodeType`. */
export type NodeManifest = { [Type in NodeType]: TypedNodeManifest<Type> }[NodeType];

/**
 * The node of a record, or nothing when it has no id: then it is no node, and stays in the file as it is. The one that is
 * known under the id goes on, unless it is of another kind.
 */
export function readNode(source: RecordSource, known: NodeManifest | undefined): NodeManifest | undefined {
  const id = source.read("node_id");
  if (typeof id !== "string") return undefined;
  const type = nodeTypeOf(source);
  if (known?.nodeType !== type) return new TypedNodeManifest(id, type, source) as NodeManifest;
  known.rebind(source);
  return known;
}
