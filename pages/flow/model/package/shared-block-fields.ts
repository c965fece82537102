/*
 * Builds what task and subflow blocks show alike, from the cells of their manifest and of their
 * package. Title and description go through the package's translations, and the handles come from
 * `blockHandles`. `blockInfo` then reads those same results again, so the description for whoever
 * runs the block agrees with what people see.
 */
import { derive } from "#/base/cell";
import { makeBlockResourceName } from "../identifiers";
import type { ManifestOf } from "../manifest/manifest";
import { blockHandles } from "./block-handles";
import type { PackageMeta } from "./package-meta";
import type { SharedBlockFields } from "./shared-block";

export function sharedBlockFields(
  packageMeta: PackageMeta,
  manifest: ManifestOf<"task"> | ManifestOf<"subflow">,
  blockName: string,
): SharedBlockFields {
  // These are read once, whereas the version and icon are read inside `derive` and so follow later
  // changes of the package.
  const { translations, packageId, packageName } = packageMeta;
  const fields = manifest.$;
  const handles = blockHandles(fields.inputs_def, fields.outputs_def, translations);
  const title = translations.display$(fields.title);
  const description = translations.display$(fields.description);
  // An empty icon counts as none, so the package's icon takes its place.
  const icon = derive(() => fields.icon.value || packageMeta.$.icon.value);
  return {
    ...handles,
    title,
    description,
    icon,
    detail: derive(() => translations.detail(fields.title.value, fields.description.value)),
    blockInfo: derive(() => ({
      type: manifest.type,
      packageId,
      packageName,
      packageVersion: packageMeta.$.version.value,
      blockName,
      blockResourceName: makeBlockResourceName(packageName, blockName),
      title: title.value,
      description: description.value,
      icon: icon.value,
      inputHandleDefs: handles.displayInputHandleDefs.value,
      outputHandleDefs: handles.displayOutputHandleDefs.value,
    })),
  };
}
