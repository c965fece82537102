/*
 * Wraps a section's content in a card whose fold state lives in the section's store, not in the
 * component, so whatever else reads or sets that cell stays in step with the card.
 */
import type { ReactNode } from "react";
import type {
  ContentSectionStore,
  ContentSectionType,
} from "#/pages/designer/core/sections/content-section-store";
import { type CardAction, SectionCard } from "#/pages/designer/handles/cards/section-card";
import { useValue } from "#/pages/kit/use-value";

interface ContentCardProps {
  readonly section: ContentSectionStore<ContentSectionType, unknown>;
  readonly title: string;
  readonly titleSuffix?: ReactNode;
  readonly actions?: readonly CardAction[];
  readonly children: ReactNode;
}

/** A card that people fold when they have seen what it holds. */
export function ContentCard({ section, ...card }: ContentCardProps) {
  const { collapsed$ } = section;
  const isFolded = useValue(collapsed$);
  // The section's own type and fold state come after the spread, so props can't replace them.
  return (
    <SectionCard
      {...card}
      type={section.type}
      icon={isFolded ? "i-codicon:chevron-right" : "i-codicon:chevron-down"}
      isFolded={isFolded}
      onToggle={() => collapsed$.set(!isFolded)}
    />
  );
}
