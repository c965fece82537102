import { derive, type Readable } from "#/base/cell";
import { posixPath } from "#/base/posix-path";
import type { ManifestRecord } from "../manifest/manifest-record";
import type { inlineBlockTables } from "../manifest/manifest-tables";
import type { NodeManifest } from "../manifest/node-manifest";
import type { PackageTranslations } from "../translations/package-translations";
import { scriptLanguageOf, scriptTyping } from "../typing/script-typing";
import { type BlockHandles, blockHandles } from "./block-handles";
import { conditionOutputDefs } from "./condition-outputs";

type ScriptBlock = ManifestRecord<(typeof inlineBlockTables)["task"]>;
type NodeOf<Type> = Extract<NodeManifest, { readonly nodeType: Type }>;

/** A block that stands inside its node. */
export type InlineBlockMeta =
  | {
      readonly blockType: "scriptlet";
      readonly manifest: ScriptBlock;
      readonly $: BlockHandles & ScriptFields;
    }
  | {
      readonly blockType: "slot";
      readonly manifest: ManifestRecord<(typeof inlineBlockTables)["slot"]>;
      readonly $: BlockHandles;
    }
  | { readonly blockType: "value"; readonly manifest: NodeOf<"value">; readonly $: BlockHandles }
  | {
      readonly blockType: "condition";
      readonly manifest: ManifestRecord<(typeof inlineBlockTables)["condition"]>;
      readonly $: BlockHandles;
    };

interface ScriptFields {
  /** The types of inputs and outputs, for the head of the script. */
  readonly typing: Readable<string | undefined>;
}

/** The block that a node brings; nothing when it names a shared one. Reads the node, so derive it. */
export function readInlineBlock(
  node: NodeManifest,
  translations: PackageTranslations,
): InlineBlockMeta | undefined {
  if (node.nodeType === "value") {
    const { values } = node.$;
    return { blockType: "value", manifest: node, $: blockHandles(values, values, translations) };
  }
  if (node.nodeType === "subflow") return undefined;
  if (node.nodeType === "condition") {
    const manifest = node.block$.value;
    const inputs$ = node.$.inputs_def;
    const outputs$ = derive(() =>
      conditionOutputDefs(manifest?.$.cases.value, manifest?.$.default.value, inputs$.value?.[0]),
    );
    return manifest && { blockType: "condition", manifest, $: blockHandles(inputs$, outputs$, translations) };
  }
  if (node.nodeType === "slot") {
    const manifest = node.block$.value;
    if (!manifest) return undefined;
    const $ = blockHandles(manifest.$.inputs_def, manifest.$.outputs_def, translations);
    return { blockType: "slot", manifest, $ };
  }
  const manifest = node.block$.value;
  if (!manifest) return undefined;
  const handles = blockHandles(manifest.$.inputs_def, manifest.$.outputs_def, translations);
  return { blockType: "scriptlet", manifest, $: { ...handles, typing: typing$(manifest, handles) } };
}

/** Follows the inputs and outputs of a block that runs a script. */
export function typing$(
  manifest: { readonly $: Pick<ScriptBlock["$"], "executor"> },
  { inputHandleDefs, outputHandleDefs }: BlockHandles,
): Readable<string | undefined> {
  return derive(() => {
    const language = scriptLanguageOf(scriptEntryOf(manifest) ?? "");
    return language && scriptTyping(language, inputHandleDefs.value, outputHandleDefs.value);
  });
}

/** The script of a block as its manifest names it. */
function scriptEntryOf(manifest: { readonly $: Pick<ScriptBlock["$"], "executor"> }): string | undefined {
  const executor = manifest.$.executor.value;
  if (executor?.name !== "nodejs" && executor?.name !== "python") return undefined;
  const { entry } = (executor as { readonly options: { readonly entry?: string } }).options;
  return entry || undefined;
}

/** The path of a block's script, from the folder of the manifest that names it. */
export function scriptPathOf(
  manifest: { readonly $: Pick<ScriptBlock["$"], "executor"> },
  directory: string,
): string | undefined {
  const entry = scriptEntryOf(manifest);
  return entry && posixPath.resolve(directory, entry);
}
