import { tryParseJson } from "#/base/json";
import { posixPath } from "#/base/posix-path";
import type { FlowLike } from "../../model/package/shared-block";
import type { TaskBlockMeta } from "../../model/package/task-block-meta";
import { duplicateTranslation, withOwnTexts } from "../../model/translations/copy-translation";
import type { WorkspaceFiles } from "./workspace-files";

type Meta = FlowLike | TaskBlockMeta;

/** All in which a flow or block can refer to texts of its package. */
export function dataWithTexts(files: WorkspaceFiles, { manifest, manifestDir }: Meta): readonly unknown[] {
  const layouts = layoutsIn(files, manifestDir).map((path) => tryParseJson(files.read(path)!));
  return [manifest.toJSON(), ...layouts];
}

/** Titles, descriptions and comments can stand in two languages. A change of those of a copy leaves the first alone. */
export function giveOwnTexts(files: WorkspaceFiles, { manifest, manifestDir, packageMeta }: Meta): void {
  const { tables } = packageMeta.translations;
  for (const { $$ } of [manifest, ...manifest.nodes.$.peek().values()]) {
    for (const text$ of [$$.title, $$.description]) text$.set(duplicateTranslation(text$.peek(), tables));
  }
  for (const path of layoutsIn(files, manifestDir)) {
    const layout = withOwnTexts(tryParseJson(files.read(path)!), tables);
    if (layout) files.write(path, JSON.stringify(layout, undefined, 2));
  }
}

function layoutsIn(files: WorkspaceFiles, folder: string): readonly string[] {
  const names = files.list(folder).filter((name) => name.endsWith(".ui.zv.json"));
  return names.map((name) => posixPath.join(folder, name));
}
