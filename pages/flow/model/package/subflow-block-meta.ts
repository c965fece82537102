/*
 * Presents one manifest both as a flow with nodes and as a block that other flows can place.
 * `FlowLikeMeta` brings the nodes and the manifest's name, and `sharedBlockFields` what people see
 * of the block; the constructor joins the latter with the previews in `$`.
 */
import { derive, type Readable } from "#/base/cell";
import { filterPreserving } from "#/base/preserving";
import { makeBlockResourceName } from "../identifiers";
import type { ManifestOf } from "../manifest/manifest";
import { FlowLikeMeta } from "./flow-like-meta";
import type { PackageMeta } from "./package-meta";
import type { SharedBlockFields } from "./shared-block";
import { sharedBlockFields } from "./shared-block-fields";

/** A flow that other flows use as a block. */
export class SubflowBlockMeta extends FlowLikeMeta<"subflow"> {
  readonly blockType = "subflow";
  readonly blockResourceName: string;
  readonly $: SharedBlockFields & {
    /** The nodes whose previews the block shows as its own. */
    readonly forwardPreviews: Readable<readonly string[] | undefined>;
  };

  constructor(packageMeta: PackageMeta, manifest: ManifestOf<"subflow">) {
    super(packageMeta, manifest);
    this.blockResourceName = makeBlockResourceName(packageMeta.packageName, this.manifestName);
    // Ids without a node here are left out on reading, while the manifest keeps them: `["a", "b"]`
    // with only node "a" gives `["a"]`.
    this.$ = {
      ...sharedBlockFields(packageMeta, manifest, this.manifestName),
      forwardPreviews: derive(() =>
        filterPreserving(manifest.$.forward_previews.value, (id) => this.nodes.has(id)),
      ),
    };
  }
}
