/*
 * Ties each section type to the component that draws it.
 */
import { ConditionSectionView } from "./condition-section-view";
import { CustomRenderSectionView } from "./custom-render-section-view";
import { HandleSectionView } from "./handle-section-view";
import { OutputSectionView } from "./output-section-view";
import { PreviewSectionView } from "./preview-section-view";
import { ScriptletSectionView } from "./scriptlet-section-view";
import type { SectionViews } from "./section-view";
import { SlotsSectionView } from "./slots-section-view";
import { WidgetSectionView } from "./widget-section-view";

/**
 * Four types share HandleSectionView, while outputs has a view of its own for the history. The
 * record is partial, so a section type left out here raises no type error and simply has no view.
 */
export const sectionViews: SectionViews = {
  inputs: HandleSectionView,
  outputs: OutputSectionView,
  value: HandleSectionView,
  subflowInput: HandleSectionView,
  subflowOutput: HandleSectionView,
  conditions: ConditionSectionView,
  scriptlet: ScriptletSectionView,
  preview: PreviewSectionView,
  customRender: CustomRenderSectionView,
  subflowSlots: SlotsSectionView,
  inputHandle: WidgetSectionView,
};
