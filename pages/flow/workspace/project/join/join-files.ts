import { joinJson, joinManifests } from "./join-manifests";

/** The files of a project by path. */
export type Texts = ReadonlyMap<string, string>;

interface FilesToJoin {
  /** The files from which both began. */
  readonly base: Texts;
  readonly ours: Texts;
  /** What the cloud has by now. */
  readonly theirs: Texts;
  /** Whose value stays where both have changed the same. */
  readonly prefer: "ours" | "theirs";
}

export interface JoinedFiles {
  readonly files: Texts;
  readonly gaveWay: readonly GaveWay[];
  readonly renamed: readonly RenamedNode[];
}

/** A value that somebody had set, and that another one replaced. */
export interface GaveWay {
  readonly path: string;
  /** The keys and ids that lead to it in the file: nodes, sum#1, title. None for a whole file. */
  readonly place: readonly string[];
  /** As text, to be copied. Nothing where it had been taken away. */
  readonly value: string | undefined;
}

/** A new node of ours that took the next number, as somebody else had used its own by then. */
export interface RenamedNode {
  readonly manifestPath: string;
  readonly from: string;
  readonly to: string;
}

/** Joins what two have changed in one project since both knew the same: of each, what only that one has changed. */
export function joinFiles({ base, ours, theirs }: FilesToJoin): JoinedFiles {
  const files = new Map(theirs);
  for (const path of new Set([...base.keys(), ...ours.keys()])) {
    const [former, own, other] = [base.get(path), ours.get(path), theirs.get(path)];
    if (own === former) continue;
    if (own === undefined) files.delete(path);
    else files.set(path, joinTexts(path, former, own, other));
  }
  return { files, gaveWay: [], renamed: [] };
}

function joinTexts(path: string, former: string | undefined, ours: string, theirs: string | undefined) {
  if (former === undefined || theirs === undefined || theirs === former) return ours;
  if (path.endsWith(".zv.yaml")) return joinManifests(former, ours, theirs);
  return /\.ui\.zv\.json$|\/zv-locales\/[^/]+\.json$/.test(path) ? joinJson(former, ours, theirs) : ours;
}
