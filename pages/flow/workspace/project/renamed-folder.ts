import { workspacePath } from "#/pages/client/workspace-paths";
import type { Texts } from "./join/join-files";
import { likeness } from "./join/likeness";
import { newPathOf } from "./join/new-path";
import type { UntakenChange } from "./untaken-changes";

interface RenamedFolder {
  readonly from: string;
  readonly to: string;
}

/** Where the name of a flow or block stands in the path of its files. */
const nameAt = workspacePath().split("/").length + 1;

/** The names of the flows or blocks beside that of a file, its own among them. */
export function namesBeside(path: string, texts: Texts): readonly string[] {
  const keys = path.split("/");
  if (keys.length <= nameAt + 1) return [];
  const folder = `${keys.slice(0, nameAt).join("/")}/`;
  const names = [...texts.keys()].flatMap((own) =>
    own.startsWith(folder) ? own.slice(folder.length).split("/")[0]! : [],
  );
  return [...new Set(names)];
}

/** The folder around a file that is called otherwise by now, as somebody has renamed its flow or block. */
export function findRenamedFolder(path: string, text: string, texts: Texts): RenamedFolder | undefined {
  const keys = path.split("/");
  let best: RenamedFolder | undefined;
  let most = 0.5;
  for (const [own, present] of texts) {
    const others = own.split("/");
    const depth = keys.findIndex((key, index) => key !== others[index]) + 1;
    const isSameFile = depth < keys.length && keys.slice(depth).join("/") === others.slice(depth).join("/");
    const look = isSameFile ? likeness(text, present, undefined, Math.min) : 0;
    if (look <= most) continue;
    best = { from: keys.slice(0, depth).join("/"), to: others.slice(0, depth).join("/") };
    most = look;
  }
  return best;
}

/** Changes of flows and blocks that others have renamed since go where these are now. */
export function inRenamedFolders(changes: readonly UntakenChange[], files: Texts): readonly UntakenChange[] {
  const isOwnCopy = ({ path, text, before }: UntakenChange, name: string) =>
    before === null && text !== null && path.endsWith(`/${name}`);
  const moved = changes.flatMap(({ path, text, before, beside }) => {
    if (before === null || !beside || files.has(path)) return [];
    // What was removed here stays so, unless it was renamed here too.
    const name = path
      .split("/")
      .slice(nameAt + 1)
      .join("/");
    if (text === null && !changes.some((change) => isOwnCopy(change, name))) return [];
    const come = new Map([...files].filter(([own]) => !beside.includes(own.split("/")[nameAt]!)));
    return findRenamedFolder(path, before, come) ?? [];
  });
  return changes.map((change) => ({ ...change, path: newPathOf(change.path, moved) }));
}
