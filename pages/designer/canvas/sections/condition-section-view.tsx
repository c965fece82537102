import type { ConditionSectionStore } from "#/pages/designer/core/sections/condition-section-store";
import { ConditionCard } from "#/pages/designer/handles/conditions/condition-card";
import type { SectionViewProps } from "./section-view";

/** The ways out of a condition. */
export function ConditionSectionView({ section }: SectionViewProps) {
  return <ConditionCard list={section as ConditionSectionStore} />;
}
