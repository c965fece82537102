import { type CallableEvent, createEvent, sendEvent } from "#/base/callable-event";
import { derive, type Readable } from "#/base/cell";
import { sameItems } from "#/base/equality";
import { type Disposable, DisposableBag } from "#/base/lifetime";
import { nameOrder } from "#/base/name-order";
import { posixPath } from "#/base/posix-path";
import type { ReadableMap } from "#/base/reactive-map";
import {
  makePackageId,
  type NamedManifestType,
  parseManifestPath,
  parseBlockResourceName,
  SELF_PACKAGE_NAME,
  slotflowNameOf,
} from "../identifiers";
import type { LiveFile } from "../live-file";
import { createManifest, type ManifestOf } from "../manifest/manifest";
import type { PackageFiles } from "../package-files";
import { PackageTranslations } from "../translations/package-translations";
import { UnusedTranslations } from "../translations/unused-translations";
import { FlowMeta } from "./flow-meta";
import { type LeftBehind, leftBehind } from "./left-behind";
import { ManifestStore } from "./manifest-store";
import type { NodeMeta } from "./node-meta";
import type { BlockInfo, FlowLike, SharedBlockMeta } from "./shared-block";
import { SlotflowMeta, type SlotUse } from "./slotflow-meta";
import { SubflowBlockMeta } from "./subflow-block-meta";
import { TaskBlockMeta } from "./task-block-meta";

/** Where installed packages lie. The one that is open lies in neither. */
export type PackageStoreKind = "local" | "registry";

export interface PackageContext {
  readonly files: PackageFiles;
  readonly language$: Readable<string>;
  /** The installed packages. */
  readonly packagesById: ReadableMap<string, PackageMeta>;
}

export interface PackageSource {
  /** The path of the package's manifest. */
  readonly path: string;
  readonly text: string;
  /** "self" for the package that is open. */
  readonly packageName: string;
  readonly store?: PackageStoreKind;
}

const storeKeys = {
  flow: "flows",
  task: "taskBlocks",
  subflow: "subflowBlocks",
  slotflow: "slotflows",
} as const;

/** A package as a live object over its files: only the one that is open can be edited. */
export class PackageMeta implements Disposable {
  readonly packageStore: PackageStoreKind | undefined;
  readonly packagePath: string;
  readonly packageDir: string;
  readonly packageName: string;
  /** With the version at the time of opening. */
  readonly packageId: string;
  readonly manifest: ManifestOf<"package">;
  readonly writable: boolean;
  readonly translations: PackageTranslations;

  readonly flows: ManifestStore<"flow", FlowMeta>;
  readonly taskBlocks: ManifestStore<"task", TaskBlockMeta>;
  readonly subflowBlocks: ManifestStore<"subflow", SubflowBlockMeta>;
  readonly slotflows: ManifestStore<"slotflow", SlotflowMeta>;

  /** Where each slotflow is used, by its reference. Of two uses the later one counts. */
  readonly slotUses$: Readable<ReadonlyMap<string, SlotUse>>;
  /** After each edit of one of the package's files: it waits to be saved. */
  readonly onDidEdit: CallableEvent<LiveFile> = createEvent();
  /** What removed nodes have left behind: the files are the workspace's to delete. */
  readonly onDidLeaveBehind: CallableEvent<LeftBehind> = createEvent();

  readonly $: {
    readonly displayName: Readable<string | undefined>;
    readonly description: Readable<string | undefined>;
    readonly detail: Readable<string>;
    readonly icon: Readable<string | undefined>;
    readonly version: Readable<string>;
    /** The installed packages that this one names, by name. */
    readonly depPackages: Readable<ReadonlyMap<string, PackageMeta>>;
    /** What the package offers to others, in its own order. */
    readonly publicBlocks: Readable<readonly BlockInfo[]>;
  };

  readonly #files: PackageFiles;
  readonly #unusedTranslations: UnusedTranslations;
  readonly #bag = new DisposableBag();

  constructor(source: PackageSource, context: PackageContext) {
    const { files, language$, packagesById } = context;
    const editable = source.store === undefined;
    const packageDir = posixPath.dirname(source.path);
    this.#files = files;
    this.packageStore = source.store;
    this.packagePath = source.path;
    this.packageDir = packageDir;
    this.packageName = source.packageName;
    this.writable = editable;
    this.manifest = this.#bag.add(createManifest("package", source.path, source.text, editable));
    const fields = this.manifest.$;
    this.packageId = makePackageId(source.packageName, fields.version.peek());
    this.translations = new PackageTranslations(packageDir, language$, editable);

    this.#unusedTranslations = this.#bag.add(
      new UnusedTranslations(this.translations, () => this.#readTexts()),
    );

    const onDidEdit = (file: LiveFile) => sendEvent(this.onDidEdit, file);
    for (const file of [this.manifest, ...Object.values(this.translations.files)]) {
      this.#bag.add(file.onDidEdit(() => onDidEdit(file)));
    }
    const common = { packageDir, editable, files, onDidEdit };
    this.taskBlocks = this.#bag.add(
      new ManifestStore({
        ...common,
        type: "task",
        createMeta: (manifest) => new TaskBlockMeta(this, manifest),
      }),
    );
    this.subflowBlocks = this.#bag.add(
      new ManifestStore({
        ...common,
        type: "subflow",
        createMeta: (manifest) => new SubflowBlockMeta(this, manifest),
      }),
    );
    this.flows = this.#bag.add(
      new ManifestStore({ ...common, type: "flow", createMeta: (manifest) => new FlowMeta(this, manifest) }),
    );
    this.slotflows = this.#bag.add(
      new ManifestStore({
        ...common,
        type: "slotflow",
        createMeta: (manifest) => new SlotflowMeta(this, manifest),
      }),
    );
    this.slotUses$ = derive(() => new Map(this.#slotUses()));

    const name = editable ? undefined : source.packageName;
    const { translations } = this;
    this.$ = {
      displayName: derive(() => translations.display(fields.displayName.value, name)),
      description: translations.display$(fields.description),
      detail: derive(() => translations.detail(fields.displayName.value, fields.description.value)),
      icon: fields.icon,
      version: derive(() => fields.version.value || "0.0.0"),
      depPackages: derive(
        () => {
          const pinned = Object.entries(fields.dependencies.value ?? {});
          const present = pinned.flatMap(([own, version]) => {
            const found = packagesById.get(makePackageId(own, version));
            return found ? [[own, found] as const] : [];
          });
          return new Map(present);
        },
        (a, b) => sameItems([...a.values()], [...b.values()]),
      ),
      publicBlocks: derive(() => {
        const inOrder = nameOrder(fields.ui.value?.blocks);
        return this.sharedBlocks()
          .filter((block) => !block.manifest.$.private.value)
          .map((block) => block.$.blockInfo.value)
          .toSorted((a, b) => inOrder(a.blockName, b.blockName));
      }),
    };
  }

  /** Reads cells. */
  sharedBlocks(): readonly SharedBlockMeta[] {
    return [...this.taskBlocks.byName.values(), ...this.subflowBlocks.byName.values()];
  }

  /** Everything that has linked nodes. Reads cells. */
  flowLikes(): readonly FlowLike[] {
    return [
      ...this.flows.byName.values(),
      ...this.subflowBlocks.byName.values(),
      ...this.slotflows.byName.values(),
    ];
  }

  /** The shared block that a node of this package names. Reads cells. */
  findBlock(resourceName: string, blockType: "task" | "subflow"): SharedBlockMeta | undefined {
    if (!resourceName) return undefined;
    const { packageName, blockName } = parseBlockResourceName(resourceName);
    const owner = packageName === SELF_PACKAGE_NAME ? this : this.$.depPackages.value.get(packageName);
    return blockType === "task"
      ? owner?.taskBlocks.byName.get(blockName)
      : owner?.subflowBlocks.byName.get(blockName);
  }

  /** Reads everything anew. What can't be read stays as it is, and the first failure reaches the caller. */
  async refreshContent(): Promise<void> {
    await Promise.all([
      this.refresh(),
      this.taskBlocks.refreshAll(),
      this.subflowBlocks.refreshAll(),
      this.flows.refreshAll(),
      this.slotflows.refreshAll(),
    ]);
  }

  /** Reads the manifest and the translations anew. */
  async refresh(): Promise<void> {
    await Promise.all(
      [this.manifest, ...Object.values(this.translations.files)].map((file) => this.#read(file)),
    );
  }

  /** Reads one file anew that somebody else has changed, or made. Others than the package's own are none of its concern. */
  async refreshFile(path: string): Promise<void> {
    const files = [this.manifest, ...Object.values(this.translations.files)];
    const file = files.find((own) => own.path === path);
    if (file) return this.#read(file);
    const place = parseManifestPath(path);
    if (place?.packageDir === this.packageDir) await this.storeOf(place.type).refresh(path);
  }

  storeOf<Type extends NamedManifestType>(type: Type): PackageMeta[(typeof storeKeys)[Type]] {
    return this[storeKeys[type]];
  }

  /** Looks for what was used by removed nodes alone. */
  releaseNodes(nodes: readonly NodeMeta[]): void {
    this.releaseTexts(nodes.map((node) => node.manifest.toJSON()));
    const left = leftBehind(this, nodes);
    if (left.slotflows.length + left.scripts.length > 0) sendEvent(this.onDidLeaveBehind, left);
  }

  /** The user has removed something with this data in it: translations that nobody else uses go too. */
  releaseTexts(data: unknown): void {
    if (this.writable) this.#unusedTranslations.release(data);
  }

  /** A slot node has another id: the nodes that use its block name it in what they fill it with. */
  renameSlotNode(block: object, id: string, newId: string): void {
    for (const flow of this.flowLikes()) {
      for (const { manifest, $ } of flow.nodes.$.peek().values()) {
        if ((manifest.nodeType !== "task" && manifest.nodeType !== "subflow") || $.blockMeta.peek() !== block)
          continue;
        const { slots } = manifest.$$;
        slots.set(
          slots.peek()?.map((slot) => (slot.slot_node_id === id ? { ...slot, slot_node_id: newId } : slot)),
        );
      }
    }
  }

  dispose(): void {
    this.#bag.dispose();
    this.onDidLeaveBehind.dispose();
    this.onDidEdit.dispose();
  }

  async #read(file: LiveFile): Promise<void> {
    const take = file.expectText();
    const text = await this.#files.readFile(file.path);
    if (text !== undefined) take(text);
  }

  /** Whatever may name a translation. Of what is open, the objects are newer than the files. */
  async #readTexts(): Promise<readonly string[]> {
    const layouts = await this.#files.readLayouts(this.packageDir);
    const stores = [this.taskBlocks, this.subflowBlocks, this.flows, this.slotflows] as const;
    const unopened = await Promise.all(stores.map((store) => store.readUnopened()));
    const metas = [...this.flowLikes(), ...this.taskBlocks.byName.values()];
    const manifests = [this.manifest, ...metas.map((meta) => meta.manifest)];
    return [
      ...layouts,
      ...unopened.flat(),
      ...manifests.map((manifest) => JSON.stringify(manifest.toJSON())),
    ];
  }

  *#slotUses(): Generator<[string, SlotUse]> {
    for (const flow of this.flowLikes()) {
      for (const node of flow.nodes.values()) {
        const { manifest } = node;
        if (manifest.nodeType !== "task" && manifest.nodeType !== "subflow") continue;
        const slots = manifest.$.slots.value;
        if (!slots?.length) continue;
        const block = node.$.blockMeta.value;
        if (block?.blockType !== "task" && block?.blockType !== "subflow") continue;
        for (const slot of slots) {
          const slotNode = block.nodes.get(slot.slot_node_id);
          if (slotNode) yield [`self::${slotflowNameOf(slot.slotflow)}`, { node, slotNode }];
        }
      }
    }
  }
}
