import type { HandleSectionStore } from "#/pages/designer/core/sections/handle-section-store";
import { HandleCard } from "#/pages/designer/handles/cards/handle-card";
import { useValue } from "#/pages/kit/use-value";
import type { SectionViewProps } from "./section-view";

/** What a node takes or gives. */
export function HandleSectionView({ node, section }: SectionViewProps) {
  const isCondition = useValue(node.sections$).some(({ type }) => type === "conditions");
  return <HandleCard section={section as HandleSectionStore} isCondition={isCondition} />;
}
