import { nextName } from "#/base/free-name";
import { type Disposable, DisposableBag } from "#/base/lifetime";
import { posixPath } from "#/base/posix-path";
import {
  manifestFolder,
  manifestPath,
  type NamedManifestType,
  slotflowNameOf,
} from "../../model/identifiers";
import { renameBlockReferences } from "../../model/package/block-references";
import type { FlowMeta } from "../../model/package/flow-meta";
import type { LeftBehind } from "../../model/package/left-behind";
import type { NodeMeta } from "../../model/package/node-meta";
import type { PackageMeta } from "../../model/package/package-meta";
import type { FlowLike, SharedBlockMeta } from "../../model/package/shared-block";
import type { SlotflowMeta } from "../../model/package/slotflow-meta";
import type { SubflowBlockMeta } from "../../model/package/subflow-block-meta";
import { planSubflowConversion } from "../../model/package/subflow-conversion";
import { planTaskBlockConversion } from "../../model/package/task-block-conversion";
import type { TaskBlockMeta } from "../../model/package/task-block-meta";
import type { WorkspaceService } from "../workspace-service";
import { dataWithTexts, giveOwnTexts } from "./manifest-texts";
import { checkNewName } from "./new-name";
import { NewScripts } from "./new-scripts";
import type { WorkspaceFiles } from "./workspace-files";

interface Metas {
  readonly flow: FlowMeta;
  readonly task: TaskBlockMeta;
  readonly subflow: SubflowBlockMeta;
  readonly slotflow: SlotflowMeta;
}

type NamedMeta = Metas[NamedManifestType];

const newSubflowText = `inputs_def:
  - handle: input
outputs_def:
  - handle: output
nodes: []
`;

/**
 * Makes, names, copies and removes what lies in folders of the open package. An edit that is still to be saved moves with
 * its file, and nothing is removed before all that depends on it stands elsewhere.
 */
export class PackageEditor implements Disposable {
  readonly #workspace: WorkspaceService;
  readonly #package: PackageMeta;
  readonly #files: WorkspaceFiles;
  readonly #bag = new DisposableBag();

  constructor(workspace: WorkspaceService, files: WorkspaceFiles) {
    this.#workspace = workspace;
    this.#package = workspace.packageMeta;
    this.#files = files;
    this.#bag.add(this.#package.onDidLeaveBehind((left) => this.#removeLeftBehind(left)));
  }

  /** Fails with a `NameError` when the name can't be given. */
  checkName(type: NamedManifestType, name: string): void {
    const isBlock = isBlockType(type);
    const types = isBlock ? (["task", "subflow"] as const) : [type];
    checkNewName(name, isBlock, (own) => types.some((each) => this.#files.exists(this.#folderOf(each, own))));
  }

  /** A new block comes before all others. */
  async create<Type extends NamedManifestType>(type: Type, name: string, text = ""): Promise<Metas[Type]> {
    this.checkName(type, name);
    return this.#add(type, name, text);
  }

  /** A subflow block with an input and an output, for the user to begin with. */
  createSubflow(name: string): Promise<SubflowBlockMeta> {
    return this.create("subflow", name, newSubflowText);
  }

  /** The same with the files of another one. */
  async createSubflowByCopy(name: string, sourceDir: string): Promise<SubflowBlockMeta> {
    this.checkName("subflow", name);
    const folder = this.#folderOf("subflow", name);
    this.#files.copy(sourceDir, folder);
    const block = await this.#open("subflow", posixPath.join(folder, "subflow.zv.yaml"));
    this.#workspace.presentBlockFirst(name);
    return block;
  }

  /** A slotflow for a node that is about to name it. */
  createSlotflow(): Promise<SlotflowMeta> {
    return this.#add("slotflow", this.#nextSlotflowName(), "");
  }

  /** A copied block comes first, as a new one does. */
  async duplicate<Meta extends NamedMeta>(meta: Meta, name: string): Promise<Meta> {
    this.checkName(meta.manifestType, name);
    const copy = await this.#copy(meta, name);
    if (isBlockType(meta.manifestType)) this.#workspace.presentBlockFirst(name);
    await this.#makeIndependent(copy);
    return copy as Meta;
  }

  /** Gives a flow or block another name, which all nodes that use the block follow. */
  async rename<Meta extends FlowMeta | SharedBlockMeta>(meta: Meta, name: string): Promise<Meta> {
    if (name === meta.manifestName) return meta;
    this.checkName(meta.manifestType, name);
    const renamed = (await this.#copy(meta, name)) as Meta;
    this.#files.tellRenamed(meta.manifestDir, renamed.manifestDir);
    if ("blockResourceName" in meta && "blockResourceName" in renamed) {
      renameBlockReferences(this.#package, meta.blockType, meta.blockResourceName, renamed.blockResourceName);
      this.#workspace.forgetBlock(meta.manifestName);
    }
    this.#removeFolder(meta);
    return renamed;
  }

  /** Removes it with all that nobody else uses. */
  remove(meta: NamedMeta): void {
    const { manifestType, manifestName } = meta;
    const data = dataWithTexts(this.#files, meta);
    this.#package.releaseNodes([...meta.nodes.$.peek().values()]);
    this.#removeFolder(meta);
    if (isBlockType(manifestType)) this.#workspace.forgetBlock(manifestName);
    this.#package.releaseTexts(data);
  }

  /** Makes a block of a node's script and puts a node of the block in its place. Answers that node's id. */
  async convertToTaskBlock(
    flow: FlowLike,
    node: NodeMeta,
    blockName: string,
    title?: string,
  ): Promise<string | undefined> {
    const plan = planTaskBlockConversion(flow, node, title);
    if (!plan) return undefined;
    this.checkName("task", blockName);
    const { script } = plan;
    if (script) this.#copyScripts([script], this.#folderOf("task", blockName));
    const block = await this.#add("task", blockName, plan.text);
    return plan.replaceNode(block.blockResourceName);
  }

  /** Makes a subflow block of some nodes and puts a node of the block in their place. */
  async convertToSubflow(
    flow: FlowLike,
    nodeIds: readonly string[],
    blockName: string,
    previews?: readonly string[],
  ): Promise<SubflowBlockMeta> {
    this.checkName("subflow", blockName);
    const plan = planSubflowConversion(flow, nodeIds, previews);
    this.#copyScripts(plan.scripts, this.#folderOf("subflow", blockName));
    const block = await this.#add("subflow", blockName, plan.text);
    plan.replaceNodes(block.blockResourceName);
    return block;
  }

  /** Turns a whole flow into a subflow block, with its scripts and its layout. */
  async convertFlow(flow: FlowMeta, blockName: string): Promise<SubflowBlockMeta> {
    this.checkName("subflow", blockName);
    const folder = this.#folderOf("subflow", blockName);
    this.#files.copy(flow.manifestDir, folder);
    for (const name of ["flow.zv.yaml", ".flow.ui.zv.json"]) {
      const path = posixPath.join(folder, name);
      this.#files.copy(path, posixPath.join(folder, name.replace("flow", "subflow")));
      this.#files.remove(path);
    }
    const block = await this.#open("subflow", posixPath.join(folder, "subflow.zv.yaml"));
    this.#workspace.presentBlockFirst(blockName);
    this.remove(flow);
    return block;
  }

  /** Writes the scripts of new nodes of this flow. */
  newScripts(flow: FlowLike): NewScripts {
    return new NewScripts(this.#files, flow.manifestDir);
  }

  dispose(): void {
    this.#bag.dispose();
  }

  #folderOf(type: NamedManifestType, name: string): string {
    return posixPath.join(manifestFolder(this.#package.packageDir, type), name);
  }

  async #add<Type extends NamedManifestType>(type: Type, name: string, text: string): Promise<Metas[Type]> {
    const path = manifestPath(this.#package.packageDir, type, name);
    this.#files.write(path, text);
    const meta = await this.#open(type, path);
    if (isBlockType(type)) this.#workspace.presentBlockFirst(name);
    return meta;
  }

  async #copy(meta: NamedMeta, name: string): Promise<NamedMeta> {
    const folder = this.#folderOf(meta.manifestType, name);
    this.#files.copy(meta.manifestDir, folder);
    return this.#open(meta.manifestType, posixPath.join(folder, posixPath.basename(meta.manifestPath)));
  }

  /**
   * Gives a copy texts of its own, and its nodes copies of the slotflows in their slots, each of which fills one slot only.
   * Nothing is edited before all copies are there: for each of them, all that has been edited is written out.
   */
  async #makeIndependent(copy: NamedMeta): Promise<void> {
    const made = [copy];
    /** The names of the new slotflows, by those of the old ones. */
    const names = new Map<string, string>();
    for (const meta of made) {
      for (const { slotflow } of slotsIn(meta).flatMap((slots$) => slots$.peek() ?? [])) {
        const original = this.#package.slotflows.byName.peek(slotflowNameOf(slotflow));
        if (!original || names.has(slotflow)) continue;
        const own = (await this.#copy(original, this.#nextSlotflowName())) as SlotflowMeta;
        names.set(slotflow, own.slotflowRefName);
        made.push(own); // the loop goes on to it
      }
    }
    giveOwnTexts(this.#files, made);
    for (const slots$ of made.flatMap(slotsIn)) {
      slots$.set(
        slots$.peek()?.map((slot) => ({ ...slot, slotflow: names.get(slot.slotflow) ?? slot.slotflow })),
      );
    }
  }

  #nextSlotflowName(): string {
    return nextName("+slotflow#0", (name) => this.#files.exists(this.#folderOf("slotflow", name)));
  }

  async #open<Type extends NamedManifestType>(type: Type, path: string): Promise<Metas[Type]> {
    const meta = await this.#package.storeOf(type).refresh(path);
    if (!meta) throw new Error(`${path} could not be read`);
    return meta as unknown as Metas[Type];
  }

  /** A block without its script would be worth nothing. */
  #copyScripts(scripts: readonly { readonly from: string; readonly to: string }[], folder: string): void {
    const missing = scripts.find(({ from }) => !this.#files.exists(from));
    if (missing) throw new Error(`The script ${missing.from} is missing`);
    for (const { from, to } of scripts) this.#files.copy(from, posixPath.join(folder, to));
  }

  #removeFolder({ manifestType, manifestName, manifestDir }: NamedMeta): void {
    this.#package.storeOf(manifestType).remove(manifestName);
    this.#files.remove(manifestDir);
  }

  #removeLeftBehind({ slotflows, scripts }: LeftBehind): void {
    this.#files.removeAll(scripts);
    for (const name of slotflows) {
      const slotflow = this.#package.slotflows.byName.peek(name);
      if (slotflow) this.remove(slotflow);
    }
  }
}

/** What fills the slots of each node. */
function slotsIn({ nodes }: NamedMeta) {
  return [...nodes.$.peek().values()].flatMap(({ manifest }) =>
    manifest.nodeType === "task" || manifest.nodeType === "subflow" ? [manifest.$$.slots] : [],
  );
}

function isBlockType(type: NamedManifestType): boolean {
  return type === "task" || type === "subflow";
}
