/*
 * Draws the ways out of a condition step and has their handles measured for the node.
 */
import type { ConditionSectionStore } from "#/pages/designer/core/sections/condition-section-store";
import { ConditionSection } from "#/pages/designer/handles/conditions/condition-section";
import type { SectionViewProps } from "./section-view";
import { useMeasuredHandles } from "./use-measured-handles";

/** The ways out of a condition. */
export function ConditionSectionView({ node, section }: SectionViewProps) {
  // Unchecked: the caller has to pass a condition section here.
  const list = section as ConditionSectionStore;
  useMeasuredHandles(node, list);
  return <ConditionSection list={list} />;
}
