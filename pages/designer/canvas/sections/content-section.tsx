/*
 * Wraps a section's content in the SectionCard of the handles' sections and ties its folding to
 * the section's store: a toggle sets the cell, and the changed cell draws the section anew.
 */
import type { ReactNode } from "react";
import type {
  ContentSectionStore,
  ContentSectionType,
} from "#/pages/designer/core/sections/content-section-store";
import { type SectionAction, SectionCard } from "#/pages/designer/handles/sections/section-card";
import { useValue } from "#/pages/kit/use-value";

interface ContentSectionProps {
  readonly section: ContentSectionStore<ContentSectionType, unknown>;
  readonly title: string;
  readonly titleSuffix?: ReactNode;
  readonly actions?: readonly SectionAction[];
  readonly children: ReactNode;
}

/** A section that people fold when they have seen what it holds. */
export function ContentSection({ section, ...card }: ContentSectionProps) {
  const { collapsed$ } = section;
  const isFolded = useValue(collapsed$);
  // Title, suffix, actions and children pass through untouched; only what concerns type and
  // folding is set here.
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
