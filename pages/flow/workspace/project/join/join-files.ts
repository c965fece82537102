import { joinText } from "./join-text";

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
export function joinFiles({ base, ours, theirs, prefer }: FilesToJoin): JoinedFiles {
  const gaveWay: GaveWay[] = [];
  const [first, second] = prefer === "ours" ? [ours, theirs] : [theirs, ours];
  const files = new Map(theirs);
  for (const path of new Set([...base.keys(), ...ours.keys()])) {
    const [former, own, other] = [base.get(path), first.get(path), second.get(path)];
    const tell = (place: readonly string[], value: string | undefined) =>
      gaveWay.push({ path, place, value });
    const text = joinFile(path, former, own, other, tell);
    if (text === undefined) files.delete(path);
    else files.set(path, text);
  }
  return { files, gaveWay, renamed: [] };
}

function joinFile(
  path: string,
  base: string | undefined,
  first: string | undefined,
  second: string | undefined,
  tell: (place: readonly string[], value: string | undefined) => void,
): string | undefined {
  if (first === second || second === base) return first;
  if (first === base) return second;
  if (first !== undefined && second !== undefined) return joinText(path, base ?? "", first, second, tell);
  // Nobody's work goes because somebody else had no need of the file.
  tell([], undefined);
  return first ?? second;
}
