/*
 * Draws a node's list of handles and has the canvas measure the node again when the rows move.
 */
import type { HandleSectionStore } from "#/pages/designer/core/sections/handle-section-store";
import { HandleSection } from "#/pages/designer/handles/sections/handle-section";
import { useValue } from "#/pages/kit/use-value";
import type { SectionViewProps } from "./section-view";
import { useMeasuredHandles } from "./use-measured-handles";

/** What a node takes or gives. */
export function HandleSectionView({ node, section }: SectionViewProps) {
  const list = section as HandleSectionStore;
  useMeasuredHandles(node, list);
  // Read through useValue, so the flag follows when a conditions section comes or goes.
  const isCondition = useValue(node.sections$).some(({ type }) => type === "conditions");
  return <HandleSection section={list} isCondition={isCondition} />;
}
