import { type ComponentType, createContext } from "react";
import type { CanvasNodeStore } from "#/pages/designer/core/graph/canvas-node-store";
import type { SectionType } from "#/pages/designer/core/section-type";
import type { SectionStore } from "#/pages/designer/core/sections/section-store";

export interface SectionViewProps {
  readonly node: CanvasNodeStore;
  readonly section: SectionStore;
}

export type SectionViews = Readonly<Partial<Record<SectionType, ComponentType<SectionViewProps>>>>;

/** How each kind of section is drawn. A node knows no section, and a section no node but its own. */
export const SectionViewsContext = createContext<SectionViews>({});
