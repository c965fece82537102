import type { DesignerTranslate } from "#/pages/designer/core/designer-texts";
import type { OptionEntry } from "#/pages/designer/kit/option-group";
import { type WidgetKind, widgetKinds } from "#/pages/flow/model/widget-kind";
import { kindMenu } from "./model/kind-menu";

/** The kinds to choose from, as a select shows them. */
export function kindOptions(
  words: DesignerTranslate,
  allows: (kind: WidgetKind) => boolean,
): readonly OptionEntry<WidgetKind>[] {
  const optionOf = (kind: WidgetKind) => ({
    value: kind,
    label: words(`preset.${kind}`),
    icon: widgetKinds[kind].icon,
  });
  return kindMenu(allows).map((entry) =>
    typeof entry === "string"
      ? optionOf(entry)
      : { label: words(`preset.${entry.name}`), icon: entry.icon, options: entry.kinds.map(optionOf) },
  );
}
