import { groupBy } from "#/base/group-by";
import { oncePerObject } from "#/base/once-per-object";
import { isPathInside, posixPath } from "#/base/posix-path";
import { workspacePath } from "#/pages/client/workspace-paths";
import { parseManifestPath } from "../../model/identifiers";
import type { Texts } from "./join/join-files";
import { likeness } from "./join/likeness";
import { newPathOf } from "./join/new-path";
import type { UntakenChange } from "./untaken-changes";

interface RenamedFolder {
  readonly from: string;
  readonly to: string;
  /** How much the file has in common with the one there, up to 1. */
  readonly look: number;
}

/** Where the name of a flow or block stands in the path of its files. */
const nameAt = workspacePath().split("/").length + 1;

const nameOf = (path: string): string => path.split("/")[nameAt] ?? "";

/** The names of the flows or blocks beside that of a file, its own among them. */
export function namesBeside(path: string, texts: Texts): readonly string[] {
  if (path.split("/").length <= nameAt + 1) return [];
  return namesByFolder(texts).get(folderOf(path)) ?? [];
}

/** The folder that holds all flows, or all blocks of a kind. */
const folderOf = (path: string): string => path.split("/").slice(0, nameAt).join("/");

/** Made once for each state of the files: thousands may change together. */
const namesByFolder = oncePerObject((texts: Texts) => {
  const paths = groupBy([...texts.keys()].filter(nameOf), folderOf);
  return new Map(Array.from(paths, ([folder, own]) => [folder, [...new Set(own.map(nameOf))]]));
});

/** The folder around a file that is called otherwise by now, as somebody has renamed its flow or block. */
export function findRenamedFolder(path: string, text: string, texts: Texts): RenamedFolder | undefined {
  const keys = path.split("/");
  const found = [...texts].flatMap(([own, present]) => {
    const others = own.split("/");
    const depth = keys.findIndex((key, index) => key !== others[index]) + 1;
    if (depth >= keys.length || keys.slice(depth).join("/") !== others.slice(depth).join("/")) return [];
    const [from, to] = [keys, others].map((each) => each.slice(0, depth).join("/")) as [string, string];
    return [{ from, to, look: compare(path, text, present) }];
  });
  return found.toSorted((a, b) => b.look - a.look).find(({ look }) => look > 0.5);
}

function compare(path: string, text: string, present: string): number {
  // Of layouts most is alike, but for comments and places that somebody has chosen.
  const told = (layout: string) => layout.match(/^.*\d\d[1-9](?!\d).*$/gm)?.join("\n") ?? "";
  const [own, other] = path.endsWith(".ui.zv.json") ? [told(text), told(present)] : [text, present];
  return own && other ? likeness(own, other, undefined, Math.min) : 0;
}

/** Changes of flows and blocks that others have renamed since go where these are now. */
export function inRenamedFolders(changes: readonly UntakenChange[], files: Texts): readonly UntakenChange[] {
  const isOwnCopy = ({ path, text, before }: UntakenChange, name: string) =>
    before === null && text !== null && path.endsWith(`/${name}`);
  const tellers = groupBy(
    changes.filter(({ beside }) => beside),
    ({ path }) => folderOf(path),
  );
  const moved = changes.flatMap(({ path, text, before }) => {
    const beside = tellers.get(folderOf(path))?.flatMap((change) => change.beside!);
    if (before === null || !beside || files.has(path)) return [];
    // What was removed here stays so, unless it was renamed here too.
    const name = path
      .split("/")
      .slice(nameAt + 1)
      .join("/");
    if (text === null && !changes.some((change) => isOwnCopy(change, name))) return [];
    const known = new Set([...beside, ...changes.map((change) => nameOf(change.path))]);
    const come = new Map([...files].filter(([own]) => !known.has(nameOf(own))));
    return findRenamedFolder(path, before, come) ?? [];
  });
  // Each is one of them at most.
  const settled = moved
    .toSorted((a, b) => b.look - a.look)
    .filter(({ from, to }, index, all) =>
      all.slice(0, index).every((better) => (better.from === from) === (better.to === to)),
    );
  return changes.map((change) => ({ ...change, path: newPathOf(change.path, settled) }));
}

/** Without what others have put into the folder of a flow or block since that was renamed or removed here. */
export function withoutLaterFiles(files: Texts, changes: readonly UntakenChange[]): Texts {
  const left = changes.flatMap(({ path, text }) =>
    text === null && parseManifestPath(path) ? posixPath.dirname(path) : [],
  );
  return new Map([...files].filter(([path]) => !left.some((folder) => isPathInside(path, folder))));
}
