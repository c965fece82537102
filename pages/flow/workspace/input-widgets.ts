import { textOf } from "#/base/read-fields";
import type { JsonSchema } from "../model/handle-definition";
import { SELF_PACKAGE_NAME } from "../model/identifiers";
import type { PackageMeta } from "../model/package/package-meta";

interface InputWidget {
  readonly name: string;
  /** What people call it. */
  readonly label: string;
  readonly jsonSchema: JsonSchema | undefined;
}

/** The editors for values that a package brings. */
export interface InputWidgetPackage {
  readonly packageName: string;
  readonly displayName: string;
  readonly icon: string | undefined;
  /** The module that draws them, as the package's manifest names it. */
  readonly render: string;
  /** Where that module lies. */
  readonly packageDir: string;
  readonly widgets: readonly InputWidget[];
}

/** Those of the open package come first, and an installed copy of itself is left out. Reads cells. */
export function readInputWidgets(
  open: PackageMeta,
  available: ReadonlyMap<string, PackageMeta>,
): readonly InputWidgetPackage[] {
  const others = [...available.values()].filter(
    ({ packageName }) => packageName !== open.manifest.$.name.value,
  );
  return [open, ...others].flatMap((packageMeta) => {
    const { render, widgets } = packageMeta.manifest.$.contributes.value?.input_widgets ?? {};
    if (!render) return [];
    return {
      packageName: packageMeta.packageName,
      displayName: packageMeta.$.displayName.value || packageMeta.packageName || SELF_PACKAGE_NAME,
      icon: packageMeta.$.icon.value,
      render,
      packageDir: packageMeta.packageDir,
      widgets: (widgets ?? []).map(({ name, label, json_schema }) => ({
        name,
        label: textOf(label) || name,
        jsonSchema: json_schema as JsonSchema | undefined,
      })),
    };
  });
}
