import { derive, type Readable } from "#/base/cell";
import { makeBlockResourceName } from "../identifiers";
import type { ManifestOf } from "../manifest/manifest";
import { scriptPathOf, typing$ } from "./inline-block";
import { ManifestMeta } from "./manifest-meta";
import type { PackageMeta } from "./package-meta";
import type { SharedBlockFields } from "./shared-block";
import { sharedBlockFields } from "./shared-block-fields";

/** A shared block that runs a program. Its nodes are the slots that a flow may fill. */
export class TaskBlockMeta extends ManifestMeta<"task"> {
  readonly blockType = "task";
  readonly blockResourceName: string;
  readonly $: SharedBlockFields & {
    /** The types of inputs and outputs, for the head of the script. */
    readonly typing: Readable<string | undefined>;
    /** The path of the script. */
    readonly entry: Readable<string | undefined>;
  };

  constructor(packageMeta: PackageMeta, manifest: ManifestOf<"task">) {
    super(packageMeta, manifest);
    this.blockResourceName = makeBlockResourceName(packageMeta.packageName, this.manifestName);
    const fields = sharedBlockFields(packageMeta, manifest, this.manifestName);
    this.$ = {
      ...fields,
      typing: typing$(manifest, fields),
      entry: derive(() => scriptPathOf(manifest, this.manifestDir)),
    };
  }

  /** A further slot, for the author to describe. */
  addSlot(): void {
    const numbers = [...this.nodes.$.peek().keys()].map((id) => Number(/^\+slot#(\d+)/.exec(id)?.[1]));
    const number = Math.max(0, ...numbers.filter(Number.isSafeInteger)) + 1;
    this.manifest.upsertNodes([{ node_id: `+slot#${number}`, title: `Slot #${number}`, slot: {} }]);
  }

  /** What nodes fill it with stays: a slot that comes back under the same id takes it up again. */
  removeSlot(id: string): void {
    const slot = this.nodes.peek(id);
    if (!slot || !this.manifest.writable) return;
    this.manifest.removeNodes([id]);
    this.packageMeta.releaseNodes([slot]);
  }

  /** Gives a slot another id that is free, under which all nodes of the block go on filling it. */
  renameSlot(id: string, newId: string): void {
    this.manifest.renameNode(id, newId);
    this.packageMeta.renameSlotNode(this, id, newId);
  }

  /** Slots have no links inside the block. */
  hasSource(): boolean {
    return false;
  }

  isOutputLinked(): boolean {
    return false;
  }
}
