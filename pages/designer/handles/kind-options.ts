import { oncePerObject } from "#/base/once-per-object";
import type { DesignerTranslate } from "#/pages/designer/core/designer-texts";
import type { OptionEntry } from "#/pages/designer/kit/option-group";
import { kindMenu } from "#/pages/flow/handles/kind-menu";
import { type WidgetKind, widgetKinds } from "#/pages/flow/model/widget-kind";

type Allows = (kind: WidgetKind) => boolean;
type KindOptions = readonly OptionEntry<WidgetKind>[];

/** The kinds to choose from, as a select shows them: a node may have hundreds of rows, and all of them offer the same. */
export const kindOptions = (words: DesignerTranslate, allows: Allows): KindOptions =>
  optionsIn(words)(allows);

const optionsIn = oncePerObject((words: DesignerTranslate) =>
  oncePerObject((allows: Allows) => createOptions(words, allows)),
);

function createOptions(words: DesignerTranslate, allows: Allows): KindOptions {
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
