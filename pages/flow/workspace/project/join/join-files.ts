import type { Tell } from "./join-parts";
import { joinText } from "./join-text";
import { ProjectNames } from "./project-names";
import { ProjectReader } from "./project-reader";
import { type RemovedFolder, settleRemovals } from "./removals";

/** The files of a project by path. */
export type Texts = ReadonlyMap<string, string>;

export interface FilesToJoin {
  /** The files from which both began. */
  readonly base: Texts;
  readonly ours: Texts;
  /** What the cloud has by now. */
  readonly theirs: Texts;
  /** Whose value stays where both have changed the same. */
  readonly prefer: "ours" | "theirs";
  /** The folders of flows and blocks that are known to have another name in ours. The others are found by their look. */
  readonly renamed?: readonly MovedFolder[];
}

export interface JoinedFiles {
  readonly files: Texts;
  readonly gaveWay: readonly GaveWay[];
  readonly renamed: readonly RenamedNode[];
  readonly moved: readonly MovedFolder[];
}

/** With what helps to join the next changes. */
interface JoinedSides extends JoinedFiles {
  readonly removed: readonly RemovedFolder[];
}

/** A value that somebody had set, and that another one replaced. */
export interface GaveWay {
  readonly path: string;
  /** The keys and ids that lead to it in the file: nodes, sum#1, title. None for a whole file. */
  readonly place: readonly string[];
  /** As text, to be copied. Nothing where it had been taken away: then it came back, as somebody else had edited it. */
  readonly value: string | undefined;
}

/**
 * A node of ours that has another id from now on: a new one took the next number, as somebody else had used its own by
 * then, or somebody else has renamed it. The manifest's path is that of the joined files.
 */
interface RenamedNode {
  readonly manifestPath: string;
  readonly from: string;
  readonly to: string;
}

/** A script, or the folder of a flow or block, that has another path from now on for the same reasons. */
export interface MovedFolder {
  readonly from: string;
  readonly to: string;
}

/** Joins what two have changed in one project since both knew the same: of each, what only that one has changed. */
export function joinFiles({ base, ours, theirs, prefer, renamed: known }: FilesToJoin): JoinedSides {
  const gaveWay: GaveWay[] = [];
  const removed: RemovedFolder[] = [];
  if (areSame(ours, theirs) || areSame(theirs, base)) {
    return { files: ours, gaveWay, renamed: [], moved: [], removed };
  }
  // Whoever opens a project has none of it yet.
  if (ours.size + base.size === 0) return { files: theirs, gaveWay, renamed: [], moved: [], removed };
  const reader = new ProjectReader();
  const sides = { base: new Map(base), ours: new Map(ours), theirs: new Map(theirs) };
  const names = new ProjectNames(sides, prefer, reader, known);
  names.settle();
  const { renamed, moved } = names;
  // Who has changed nothing may still look at something that has another name now.
  if (areSame(ours, base)) return { files: theirs, gaveWay, renamed, moved, removed };

  const tell = (path: string, place: readonly string[], value?: string) =>
    gaveWay.push({ path, place, value });
  const onRemoved = (folder: RemovedFolder) => removed.push(folder);
  const [first, second] = prefer === "ours" ? [sides.ours, sides.theirs] : [sides.theirs, sides.ours];
  for (const [side, other] of [
    [first, second],
    [second, first],
  ] as const) {
    settleRemovals({ base: sides.base, side, other, reader, tell, onRemoved });
  }

  const files = new Map(sides.theirs);
  for (const path of new Set([...sides.base.keys(), ...sides.ours.keys()])) {
    const texts = [sides.base, first, second].map((side) => side.get(path));
    const text = joinFile(path, texts, reader, (place, value) => tell(path, place, value));
    if (text === undefined) files.delete(path);
    else files.set(path, text);
  }
  return { files, gaveWay, renamed, moved, removed };
}

function joinFile(
  path: string,
  [base, first, second]: readonly (string | undefined)[],
  reader: ProjectReader,
  tell: Tell,
): string | undefined {
  if (first === second || second === base) return first;
  if (first === base) return second;
  if (first !== undefined && second !== undefined) {
    return joinText(path, { base: base ?? "", first, second, reader, tell });
  }
  // Nobody's work goes because somebody else had no need of the file.
  tell([], undefined);
  return first ?? second;
}

function areSame(a: Texts, b: Texts): boolean {
  return a.size === b.size && [...a].every(([path, text]) => b.get(path) === text);
}
