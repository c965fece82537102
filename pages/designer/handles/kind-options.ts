import type { DesignerTranslate } from "#/pages/designer/core/designer-texts";
import type { OptionEntry } from "#/pages/designer/kit/option-group";
import { kindMenu } from "#/pages/flow/handles/kind-menu";
import { type WidgetKind, widgetKinds } from "#/pages/flow/model/widget-kind";

type Allows = (kind: WidgetKind) => boolean;
type KindOptions = readonly OptionEntry<WidgetKind>[];

/** By language and rule: a node may have hundreds of rows, and all of them offer the same. */
const known = new WeakMap<DesignerTranslate, WeakMap<Allows, KindOptions>>();

/** The kinds to choose from, as a select shows them. */
export function kindOptions(words: DesignerTranslate, allows: Allows): KindOptions {
  const ofLanguage = known.get(words) ?? new WeakMap<Allows, KindOptions>();
  const options = ofLanguage.get(allows) ?? createOptions(words, allows);
  known.set(words, ofLanguage.set(allows, options));
  return options;
}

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
