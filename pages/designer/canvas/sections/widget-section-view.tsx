import type { ComponentProps } from "react";
import { WidgetCard } from "#/pages/designer/handles/cards/widget-card";
import type { SectionViewProps } from "./section-view";

/** An input whose editor a package brings. */
export function WidgetSectionView({ section }: SectionViewProps) {
  return <WidgetCard section={section as ComponentProps<typeof WidgetCard>["section"]} />;
}
