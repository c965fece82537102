import { tryParseJson } from "#/base/json";
import { posixPath } from "#/base/posix-path";
import type { FlowLike } from "../../model/package/shared-block";
import type { TaskBlockMeta } from "../../model/package/task-block-meta";
import { withOwnTexts } from "../../model/translations/copy-translation";
import type { WorkspaceFiles } from "./workspace-files";

type Meta = FlowLike | TaskBlockMeta;

/** All in which a flow or block can refer to texts of its package. */
export function dataWithTexts(files: WorkspaceFiles, { manifest, manifestDir }: Meta): readonly unknown[] {
  const layouts = layoutsIn(files, manifestDir).map((path) => tryParseJson(files.read(path)!));
  return [manifest.toJSON(), ...layouts];
}

/** Titles, descriptions and comments can stand in two languages. A change of those of copies leaves the first alone. */
export function giveOwnTexts(files: WorkspaceFiles, copies: readonly Meta[]): void {
  const { tables } = copies[0]!.packageMeta.translations;
  const texts$ = copies
    .flatMap(({ manifest }) => [manifest, ...manifest.nodes.$.peek().values()])
    .flatMap(({ $$ }) => [$$.title, $$.description]);
  const paths = copies.flatMap(({ manifestDir }) => layoutsIn(files, manifestDir));
  // All at once: each change of the texts copies the whole table.
  const texts = withOwnTexts(
    texts$.map((text$) => text$.peek()),
    tables,
  );
  for (const [index, text$] of texts$.entries()) text$.set(texts[index]);
  const layouts = withOwnTexts(
    paths.map((path) => tryParseJson(files.read(path)!)),
    tables,
  );
  for (const [index, path] of paths.entries()) {
    if (layouts[index]) files.write(path, JSON.stringify(layouts[index], undefined, 2));
  }
}

function layoutsIn(files: WorkspaceFiles, folder: string): readonly string[] {
  const names = files.list(folder).filter((name) => name.endsWith(".ui.zv.json"));
  return names.map((name) => posixPath.join(folder, name));
}
