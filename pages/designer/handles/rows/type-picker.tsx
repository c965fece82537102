import { cell } from "#/base/cell";
import { DesignerSelect } from "#/pages/designer/kit/designer-select";
import type { OptionEntry } from "#/pages/designer/kit/option-group";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { SELF_PACKAGE_NAME } from "#/pages/flow/model/identifiers";
import { isCustomWidgetSchema, isWidgetKind, widgetKindOf } from "#/pages/flow/model/widget-kind";
import type { InputWidgetPackage } from "#/pages/flow/workspace/input-widgets";
import { useValue } from "#/pages/kit/use-value";
import { useHandleEditor } from "../handle-editor-context";
import { kindOptions } from "../kind-options";
import type { HandleRowStore } from "../model/handle-row-store";
import { kindRules } from "../model/kind-menu";
import { packageWidgetSchema } from "../model/package-widget-schema";
import { useCanEditSchema } from "../values/value-editor";
import styles from "./handle-list-row.module.css";

const noPackages$ = cell<readonly InputWidgetPackage[]>([]);

/** Chooses what a handle takes: one of the system's own kinds, or one whose editor a package brings. */
export function TypePicker({ row }: { readonly row: HandleRowStore }) {
  const { source, context, widget } = row;
  const words = useDesignerTexts();
  const { inputWidgets$ = noPackages$, onPackageWidget } = useHandleEditor();
  const packages = useValue(inputWidgets$);
  const schema = useValue(context.schema$);
  const canEdit = useCanEditSchema(context) && source.slotNodeId === undefined;
  const value = isCustomWidgetSchema(schema) ? String(schema?.["ui:widget"]) : widgetKindOf(schema);
  const options: readonly OptionEntry[] = [
    ...kindOptions(words, kindRules[source.kindRule]),
    ...(source.takesPackageWidgets ? packages.map(packageOptions) : []),
  ];

  function choose(type: string): void {
    if (isWidgetKind(type)) {
      widget.setSchemaKind(type);
      return;
    }
    const next = packageWidgetSchema(type, packages);
    if (!next) return;
    context.schema$.set(next);
    onPackageWidget?.(type);
  }

  return (
    <DesignerSelect
      aria-label={words("inputHandleEditor.handleTypeTitle")}
      options={options}
      value={value}
      className={styles.type}
      disabled={!canEdit}
      onChange={choose}
    />
  );
}

function packageOptions({ packageName, displayName, widgets }: InputWidgetPackage): OptionEntry {
  return {
    label: packageName === SELF_PACKAGE_NAME ? `${displayName} (workspace)` : displayName,
    icon: "i-codicon:package",
    options: widgets.map(({ name }) => ({
      value: `${packageName}::${name}`,
      label: name,
      icon: "i-codicon:symbol-property",
    })),
  };
}
