import { TimedWorker, workerHelper } from "#/pages/client/timed-worker";
import { isManifestPath } from "../../model/identifiers";
import { mayHoldAliases } from "../../model/yaml/aliases";
import { parseAhead } from "../../model/yaml/parse-ahead";
import type { FolderHistory } from "./folder-history";
import type { FilesToJoin, JoinedFiles } from "./join/join-files";

type Files = Omit<FilesToJoin, "renamed">;

export interface JoinQuestion {
  readonly files: Files;
  readonly known: FolderHistory["known"];
}

/** With what is known from then on. */
export interface JoinAnswer {
  readonly joined: JoinedFiles;
  readonly known: FolderHistory["known"];
}

/** So many letters are joined in a tenth of a second at most, unless references make more of them. */
const mostLetters = 10_000;

/** Whether others have changed so much that the page would stand still. Who opens a project takes it as it is. */
export function takesLong({ base, theirs }: Files): boolean {
  if (base.size === 0) return false;
  // New files are only looked through for those that have got another name.
  const hasLost = [...base.keys()].some((path) => !theirs.has(path));
  const changed = [...theirs].filter(
    ([path, text]) => text !== base.get(path) && (hasLost || base.has(path)),
  );
  const letters = changed.reduce((sum, [, text]) => sum + text.length, 0);
  const holdsReferences = (path: string) =>
    [base, theirs].some((files) => mayHoldAliases.test(files.get(path) ?? ""));
  return letters > mostLetters || changed.some(([path]) => isManifestPath(path) && holdsReferences(path));
}

const limitMs = 60_000;

const worker = new TimedWorker<JoinQuestion, JoinAnswer>(
  workerHelper(() => new Worker(new URL("./join-aside.worker.ts", import.meta.url), { type: "module" })),
  limitMs,
);

/** Joins files out of the page's way, and parses the manifests that the page will open next. */
export async function joinAside(question: JoinQuestion): Promise<JoinAnswer> {
  const answer = await worker.ask(question);
  const { ours } = question.files;
  const changed = [...answer.joined.files].filter(
    ([path, text]) => isManifestPath(path) && text !== ours.get(path),
  );
  await parseAhead(...changed.map(([, text]) => text));
  return answer;
}
