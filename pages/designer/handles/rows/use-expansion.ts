import type { ValueWidgetStore } from "#/pages/flow/handles/value-widget-store";
import { useValue } from "#/pages/kit/use-value";

/** What a `HandleRow` needs to show and hide the rows below a value. */
export function useExpansion({ isExpandable$, collapsed$ }: ValueWidgetStore, isConnected = false) {
  const isExpandable = useValue(isExpandable$) && !isConnected;
  const isCollapsed = useValue(collapsed$);
  return {
    expanded: isExpandable ? !isCollapsed : undefined,
    onExpandedChange: (isExpanded: boolean) => collapsed$.set(!isExpanded),
  };
}
