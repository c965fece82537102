import { posixPath } from "#/base/posix-path";
import { recordOf, textOf } from "#/base/read-fields";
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
        jsonSchema: recordOf(json_schema),
      })),
    };
  });
}

/**
 * The module that edits the values of a type, and what of it does. In a package's own types "self" is that package. Reads
 * cells.
 */
export function findInputWidget(
  open: PackageMeta,
  widgets: readonly InputWidgetPackage[],
  { owner, schema }: { readonly owner: PackageMeta; readonly schema: JsonSchema | undefined },
): { readonly path: string; readonly name: string } | undefined {
  const [named, name] = textOf(schema?.["ui:widget"])?.split("::") ?? [];
  if (!name) return undefined;
  const isOpen = named === open.manifest.$.name.value;
  const packageName = named === SELF_PACKAGE_NAME ? owner.packageName : isOpen ? SELF_PACKAGE_NAME : named;
  const found = widgets.find((each) => each.packageName === packageName);
  return found && { path: posixPath.join(found.packageDir, found.render), name };
}
