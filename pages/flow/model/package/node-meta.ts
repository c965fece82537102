import { derive, deriveWritable, type Readable, type Writable } from "#/base/cell";
import { equalData, sameItems } from "#/base/equality";
import { isPathInside } from "#/base/posix-path";
import { dropMarker, mapPreserving } from "#/base/preserving";
import type { InputHandleDef, OutputHandleDef } from "../handle-definition";
import type { HandleInputFrom, HandleOutputFrom, SlotProvider } from "../handle-link";
import { type LinkSource, mapSources } from "../links";
import type { NodeManifest } from "../manifest/node-manifest";
import type { PackageTranslations } from "../translations/package-translations";
import { handleNames$, nameSetOf } from "./block-handles";
import { type InlineBlockMeta, readInlineBlock, scriptPathOf } from "./inline-block";
import type { SharedBlockMeta } from "./shared-block";

/** What runs in a node. */
export type BlockMeta = SharedBlockMeta | InlineBlockMeta;

/** What a node must know of the flow that it stands in. */
export interface NodeOwner {
  readonly manifestDir: string;
  readonly translations: PackageTranslations;
  /** The shared block of a name; nothing while it isn't there. Reads cells. */
  findBlock(resourceName: string, blockType: "task" | "subflow"): SharedBlockMeta | undefined;
  /** Whether a link can take from there. Reads cells. */
  hasSource(source: LinkSource): boolean;
  /** Whether a link takes from an output of a node. Reads cells. */
  isOutputLinked(nodeId: string, handle: string): boolean;
}

const valueIcon = ":zavik:value:";
const conditionIcon = ":carbon:child-node:";

/** A node together with its block: what it takes and gives, and what people see of it. All of it follows the files. */
export class NodeMeta {
  readonly owner: NodeOwner;
  readonly manifest: NodeManifest;
  readonly nodeId: string;

  readonly $: {
    /** Nothing while a shared block isn't there. */
    readonly blockMeta: Readable<BlockMeta | undefined>;
    readonly title: Readable<string | undefined>;
    readonly description: Readable<string | undefined>;
    readonly icon: Readable<string | undefined>;
    /** Inputs and outputs that the node adds to those of its block, where that allows it. */
    readonly additionalInputDefs: Readable<readonly InputHandleDef[] | undefined>;
    readonly additionalOutputDefs: Readable<readonly OutputHandleDef[] | undefined>;
    readonly allInputHandleDefs: Readable<readonly InputHandleDef[] | undefined>;
    readonly allOutputHandleDefs: Readable<readonly OutputHandleDef[] | undefined>;
    readonly allInputHandleNames: Readable<readonly string[]>;
    readonly allOutputHandleNames: Readable<readonly string[]>;
    /** The links that lead somewhere just now. To look at: edits go through the raw lists. */
    readonly handleInputsFrom: Readable<readonly HandleInputFrom[] | undefined>;
    readonly slotProviders: Readable<readonly SlotProvider[] | undefined>;
    readonly connectedOutputHandles: Readable<readonly string[]>;
    /** The script of a node that brings one, wherever it lies. */
    readonly scriptPath: Readable<string | undefined>;
    /** The same, as far as it belongs to this node alone. */
    readonly scriptletEntry: Readable<string | undefined>;
  };
  readonly $$: {
    readonly additionalInputDefs: Writable<readonly InputHandleDef[] | undefined>;
    readonly additionalOutputDefs: Writable<readonly OutputHandleDef[] | undefined>;
  };

  constructor(owner: NodeOwner, manifest: NodeManifest) {
    this.owner = owner;
    this.manifest = manifest;
    this.nodeId = manifest.nodeId;
    const { translations } = owner;
    const fields = manifest.$;

    const blockMeta = derive(() => this.#readBlock());
    const additionalInputDefs = this.#additional("additional_inputs", "inputs_def", ["value"]);
    const additionalOutputDefs = this.#additional("additional_outputs", "outputs_def", []);
    const allInputHandleDefs = derive(() =>
      joined(blockMeta.value?.$.inputHandleDefs.value, additionalInputDefs.value),
    );
    const allOutputHandleDefs = derive(() =>
      joined(blockMeta.value?.$.outputHandleDefs.value, additionalOutputDefs.value),
    );
    const allInputHandleNames = handleNames$(allInputHandleDefs);
    const allOutputHandleNames = handleNames$(allOutputHandleDefs);
    const scriptPath = derive(() => {
      const block = blockMeta.value;
      return block?.blockType === "scriptlet" ? scriptPathOf(block.manifest, owner.manifestDir) : undefined;
    });
    this.$$ = { additionalInputDefs, additionalOutputDefs };
    this.$ = {
      blockMeta,
      title: translations.display$(fields.title),
      description: translations.display$(fields.description),
      icon: derive(() => fields.icon.value || this.#iconOfBlock()),
      additionalInputDefs,
      additionalOutputDefs,
      allInputHandleDefs,
      allOutputHandleDefs,
      allInputHandleNames,
      allOutputHandleNames,
      handleInputsFrom: derive(() => this.liveLinks(fields.inputs_from.value, allInputHandleNames.value)),
      slotProviders: derive(() => this.#liveSlots()),
      connectedOutputHandles: derive(
        () => allOutputHandleNames.value.filter((handle) => owner.isOutputLinked(this.nodeId, handle)),
        sameItems,
      ),
      scriptPath,
      scriptletEntry: derive(() => {
        const path = scriptPath.value;
        return path && isPathInside(path, `${owner.manifestDir}/scriptlets`) ? path : undefined;
      }),
    };
  }

  /** The links to these handles, as far as their sources are there. */
  liveLinks<Link extends HandleOutputFrom>(
    links: readonly Link[] | undefined,
    handles: readonly string[],
  ): readonly Link[] | undefined {
    return liveLinks(this.owner, links, handles);
  }

  #readBlock(): BlockMeta | undefined {
    const { manifest, owner } = this;
    const inline = readInlineBlock(manifest, owner.translations);
    if (inline) return inline;
    if (manifest.nodeType === "subflow") return owner.findBlock(manifest.$.subflow.value ?? "", "subflow");
    return manifest.nodeType === "task" ? owner.findBlock(manifest.$.task.value ?? "", "task") : undefined;
  }

  #iconOfBlock(): string | undefined {
    const block = this.$.blockMeta.value;
    if (block?.blockType === "value") return valueIcon;
    if (block?.blockType === "condition") return conditionIcon;
    return block?.blockType === "task" || block?.blockType === "subflow" ? block.$.icon.value : undefined;
  }

  /** Where the block gives a pattern, the node keeps only what is its own, and the rest follows the pattern. */
  #additional(
    setting: "additional_inputs" | "additional_outputs",
    list: "inputs_def" | "outputs_def",
    ownFields: readonly "value"[],
  ): Writable<readonly InputHandleDef[] | undefined> {
    const own$ = this.manifest.$$[list] as Writable<readonly InputHandleDef[] | undefined>;
    const taskBlock = () => {
      const block = this.$.blockMeta.value;
      return block?.blockType === "task" ? block.manifest : undefined;
    };
    const ownPart = (def: InputHandleDef): InputHandleDef => ({
      ...Object.fromEntries(ownFields.map((field) => [field, def[field]])),
      handle: def.handle,
      description: def.description,
    });
    return deriveWritable(
      () => {
        const pattern = taskBlock()?.$[setting].value;
        if (!pattern) return undefined;
        const defs = own$.value;
        return pattern === true ? defs : defs?.map((def) => ({ ...pattern, ...ownPart(def) }));
      },
      (defs) => {
        const block = taskBlock();
        // While its block isn't there, nobody can tell which definitions the node may have.
        if (!block) return;
        const pattern = block.$[setting].value;
        if (pattern) own$.set(pattern === true ? defs : defs?.map(ownPart));
        else own$.set(undefined);
      },
      equalData,
    );
  }

  #liveSlots(): readonly SlotProvider[] | undefined {
    const { manifest } = this;
    if (manifest.nodeType !== "task" && manifest.nodeType !== "subflow") return undefined;
    return mapPreserving(manifest.$.slots.value, (slot) => {
      const handles = slot.inputs_def?.map(({ handle }) => handle) ?? [];
      const links = this.liveLinks(slot.inputs_from, handles);
      return links === slot.inputs_from ? slot : { ...slot, inputs_from: links };
    });
  }
}

/** Leaves out links to handles that aren't there, and sources that aren't there. */
export function liveLinks<Link extends HandleOutputFrom>(
  owner: Pick<NodeOwner, "hasSource">,
  links: readonly Link[] | undefined,
  handles: readonly string[],
): readonly Link[] | undefined {
  const known = nameSetOf(handles);
  return mapPreserving(links, (link) =>
    known.has(link.handle)
      ? mapSources(link, (source) => (owner.hasSource(source) ? source : dropMarker))
      : dropMarker,
  );
}

function joined<Def>(
  first: readonly Def[] | undefined,
  second: readonly Def[] | undefined,
): readonly Def[] | undefined {
  return first && second?.length ? [...first, ...second] : (first ?? second);
}
