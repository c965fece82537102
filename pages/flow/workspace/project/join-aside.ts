import { TimedWorker, workerHelper } from "#/pages/client/timed-worker";
import { parseAhead } from "../../model/manifest/parse-ahead";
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

/** So many letters are joined in about a tenth of a second. */
const mostLetters = 100_000;

/** Whether others have changed so much that the page would stand still. Who opens a project takes it as it is. */
export function takesLong({ base, theirs }: Files): boolean {
  if (base.size === 0) return false;
  let letters = 0;
  for (const [path, text] of theirs) if (text !== base.get(path)) letters += text.length;
  return letters > mostLetters;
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
  for (const [path, text] of answer.joined.files) {
    if (path.endsWith(".zv.yaml") && text !== ours.get(path)) await parseAhead(text);
  }
  return answer;
}
