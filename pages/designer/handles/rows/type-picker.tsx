/*
 * Offers the types a handle can take in one select and writes the choice to its schema. System
 * kinds and package editors share the list as plain strings, and `choose` tells them apart: a kind
 * goes to the widget's store, while an editor is turned into a schema and set on the cell
 * directly.
 */
import { cell } from "#/base/cell";
import { DesignerSelect } from "#/pages/designer/kit/designer-select";
import type { OptionEntry } from "#/pages/designer/kit/option-group";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import type { HandleRowStore } from "#/pages/flow/handles/handle-row-store";
import { kindRules } from "#/pages/flow/handles/kind-menu";
import { packageWidgetSchema } from "#/pages/flow/handles/package-widget-schema";
import { SELF_PACKAGE_NAME } from "#/pages/flow/model/identifiers";
import { isWidgetKind } from "#/pages/flow/model/widget-kind";
import type { InputWidgetPackage } from "#/pages/flow/workspace/input-widgets";
import { useValue } from "#/pages/kit/use-value";
import { useHandleEditor } from "../handle-editor-context";
import { kindOptions } from "../kind-options";
import styles from "./handle-list-row.module.css";

/**
 * Shared by all pickers whose context brings no packages. A default made inside the component
 * would be a new cell in every render.
 */
const noPackages$ = cell<readonly InputWidgetPackage[]>([]);

interface TypePickerProps {
  readonly row: HandleRowStore;
  /** A kind, or an editor of a package as "package::widget". */
  readonly type: string;
  readonly disabled: boolean;
}

/** Chooses what a handle takes: one of the system's own kinds, or one whose editor a package brings. */
export function TypePicker({ row, type, disabled }: TypePickerProps) {
  const { source, context, widget } = row;
  const words = useDesignerTexts();
  const { inputWidgets$ = noPackages$, onPackageWidget } = useHandleEditor();
  const packages = useValue(inputWidgets$);
  // The rule of the source says which kinds are on offer; package editors don't pass through it
  // but depend on `takesPackageWidgets`.
  const allows = kindRules[source.kindRule];
  const options: readonly OptionEntry[] = [
    // The kind that is set shows by its name, even where it can't be chosen.
    ...kindOptions(words, (kind) => kind === type || allows(kind)),
    ...(source.takesPackageWidgets ? packages.map(packageOptions) : []),
  ];

  function choose(next: string): void {
    if (isWidgetKind(next)) {
      widget.setSchemaKind(next);
      return;
    }
    // Where the packages yield no schema for the name, the handle stays as it is and
    // `onPackageWidget` isn't called. Otherwise the callback comes after the write, so whoever
    // listens finds the new schema in place.
    const schema = packageWidgetSchema(next, packages);
    if (!schema) return;
    context.schema$.set(schema);
    onPackageWidget?.(next);
  }

  return (
    <DesignerSelect
      aria-label={words("inputHandleEditor.handleTypeTitle")}
      options={options}
      value={type}
      className={styles.type}
      disabled={disabled}
      onChange={choose}
    />
  );
}

/**
 * Turns a package into a group of options. A widget `color` of a package `tools` gets the value
 * "tools::color", which has to match the `type` passed in, or the select can't show it as chosen.
 */
function packageOptions({ packageName, displayName, icon, widgets }: InputWidgetPackage): OptionEntry {
  return {
    label: packageName === SELF_PACKAGE_NAME ? `${displayName} (workspace)` : displayName,
    icon: "i-codicon:package",
    ownIcon: icon,
    options: widgets.map(({ name, label }) => ({
      value: `${packageName}::${name}`,
      label,
      icon: "i-codicon:symbol-property",
    })),
  };
}
