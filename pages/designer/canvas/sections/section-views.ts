import { ConditionSectionView } from "./condition-section-view";
import { HandleSectionView } from "./handle-section-view";
import { ScriptletSectionView } from "./scriptlet-section-view";
import { WidgetSectionView } from "./widget-section-view";
import type { SectionViews } from "./section-view";

export const sectionViews: SectionViews = {
  inputs: HandleSectionView,
  outputs: HandleSectionView,
  value: HandleSectionView,
  subflowInput: HandleSectionView,
  subflowOutput: HandleSectionView,
  conditions: ConditionSectionView,
  scriptlet: ScriptletSectionView,
  inputHandle: WidgetSectionView,
};
