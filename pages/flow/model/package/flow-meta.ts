/*
 * Gives a flow the ends that its base class asks for, both empty, and the texts shown for it.
 * Title and description pass through the translations and follow the manifest's cells.
 */
import { cell, derive, type Readable } from "#/base/cell";
import type { ManifestOf } from "../manifest/manifest";
import { type FlowEnds, FlowLikeMeta } from "./flow-like-meta";
import type { PackageMeta } from "./package-meta";

/**
 * One cell serves both ends of all flows, so nothing may ever set it.
 */
const none$ = cell(undefined);

/** A flow that runs by itself, with neither inputs nor outputs. */
export class FlowMeta extends FlowLikeMeta<"flow"> {
  readonly $: FlowEnds & {
    readonly title: Readable<string | undefined>;
    readonly description: Readable<string | undefined>;
    readonly detail: Readable<string>;
    readonly icon: Readable<string | undefined>;
  };

  constructor(packageMeta: PackageMeta, manifest: ManifestOf<"flow">) {
    super(packageMeta, manifest);
    const { title, description, icon } = manifest.$;
    // The detail is derived from the manifest's own title and description, not from the displayed
    // ones.
    this.$ = {
      inputHandleDefs: none$,
      outputHandleDefs: none$,
      title: this.translations.display$(title),
      description: this.translations.display$(description),
      detail: derive(() => this.translations.detail(title.value, description.value)),
      icon,
    };
  }
}
