/*
 * Times the opening of a designer's store over a flow of 1,000 nodes against the opening of the
 * flow's model from the same text. For ours the model is made in the untimed preparation, so the
 * row holds the store's share alone. Whatever is opened goes into one list and lives until the
 * last round is over.
 */
import { cell } from "#/base/cell";
import type { Disposable } from "#/base/lifetime";
import { noop } from "#/base/noop";
import { createDesignerSections } from "#/pages/designer/blocks/designer-sections";
import type { DesignerServices } from "#/pages/designer/core/designer-services";
import { DesignerStore } from "#/pages/designer/core/designer-store";
import type { BenchRow } from "./bench-row";
import { compare } from "./compare";
import { flowOf, openFlow } from "./flow-model.bench";

/** What the stores behind a designer cost beside the model on which they stand. */
export async function run(): Promise<BenchRow[]> {
  const text = flowOf(1000);
  const services = {
    project: {
      files: { read: noop },
      project: { files: new Map(), saves: { schedule: noop, collect: noop }, onJoined: () => noop },
      storage: { bindNamespace: () => cell({}) },
    },
    handles: {},
    createSections: createDesignerSections,
  } as unknown as DesignerServices;
  const opened: Disposable[] = [];
  const row = compare(
    "open the designer of 1,000 nodes, beside its model",
    () => {
      const { packageMeta, flow } = openFlow(text);
      opened.push(packageMeta);
      return () => opened.push(new DesignerStore(flow, services));
    },
    () => () => opened.push(openFlow(text).packageMeta),
    { rounds: 21, bar: 2 },
  );
  // Backwards, because a package is pushed before the store that stands on its flow, and so the
  // store goes first.
  for (const item of opened.toReversed()) item.dispose();
  return [row];
}
