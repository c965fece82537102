import { cell, type Readable } from "#/base/cell";
import type { FileChanges } from "#/base/save-queue";
import type { ProjectFile } from "#/contracts/chat-data/project";
import type { CallProcedure } from "#/pages/client/call-procedure";
import { type CloudProject, toProjectRecord } from "#/pages/client/cloud-project";
import { RequestError } from "#/pages/client/request-error";
import { hasArrived } from "./has-arrived";
import type { Texts } from "./join/join-files";
import { namesBeside } from "./renamed-folder";
import type { UntakenChange } from "./untaken-changes";

/** What somebody has saved since we last heard of the cloud. */
interface News {
  /** The texts from which that one and we have both begun. */
  readonly base: Texts;
  readonly theirs: Texts;
  /** All that is changed here stands on theirs from now on. */
  readonly take: () => void;
}

/** The files of one project as the cloud had them when we last heard of them. All that is changed here stands on these. */
export class CloudFiles {
  readonly project$: Readable<CloudProject | undefined>;
  readonly isGone$: Readable<boolean>;
  texts: Texts = new Map();
  /** The cloud may have other files by now than the last answer told. Ask before the next save. */
  isUncertain = true;

  readonly #projectId: string;
  readonly #call: CallProcedure;
  readonly #project$ = cell<CloudProject | undefined>(undefined);
  readonly #isGone$ = cell(false);
  /** Grows by one with each save, whoever makes it. */
  #version: number | undefined;
  /** Saves that stand on this version and were never answered. One of them may have arrived. */
  #unanswered: readonly FileChanges[] = [];

  constructor(projectId: string, call: CallProcedure) {
    this.#projectId = projectId;
    this.#call = call;
    this.project$ = this.#project$;
    this.isGone$ = this.#isGone$;
  }

  /** Begins with a project that somebody else has deleted. */
  recall(project: CloudProject, texts: Texts): void {
    this.texts = texts;
    this.#project$.set(project);
    this.#isGone$.set(true);
  }

  /** Asks for the files when anybody has saved them since. */
  async askForNews(): Promise<News | undefined> {
    const projectId = this.#projectId;
    const project = await this.#call("getProject", { projectId }).catch((error: unknown) => {
      if (error instanceof RequestError && error.status === 404) this.#isGone$.set(true);
      throw error;
    });
    this.#isGone$.set(false);
    this.#project$.set(toProjectRecord(project));
    const { filesVersion = 0 } = project;
    if (filesVersion !== this.#version) {
      const answer = await this.#call("getProjectFilesWithVersion", { projectId });
      return this.#read(new Map(answer.files.map((file) => [file.path, textOf(file)])), answer.filesVersion);
    }
    this.isUncertain = false;
    return undefined;
  }

  /** Fails when somebody else was faster, too. */
  async save(changes: FileChanges): Promise<void> {
    this.isUncertain = true;
    const unanswered = this.#unanswered;
    this.#unanswered = [...unanswered, changes];
    const filesVersion = this.#version;
    const upsert = Object.fromEntries([...changes].filter(([, text]) => text !== null));
    const deleted = [...changes.keys()].filter((path) => changes.get(path) === null);
    const update = { projectId: this.#projectId, filesVersion, upsert, delete: deleted };
    const answer = await this.#call("updateProjectFiles", update as never).catch((error: unknown) => {
      if (isRefusal(error)) this.#unanswered = unanswered;
      throw error;
    });
    this.texts = withChanges(this.texts, changes);
    this.#unanswered = [];
    this.isUncertain = answer.filesVersion !== filesVersion! + 1;
    this.#version = this.isUncertain ? undefined : answer.filesVersion;
  }

  /** How a change is kept on this machine. */
  toUntaken(path: string, text: string | null): UntakenChange {
    const sent = this.#unanswered.findLast((changes) => changes.has(path))?.get(path);
    const before = this.texts.get(path) ?? null;
    return { path, text, before, sent, version: this.#version, beside: namesBeside(path, this.texts) };
  }

  /** The texts on which changes stand that an ended page has left. */
  baseOf(left: readonly UntakenChange[]): FileChanges {
    const before = new Map(left.map((change) => [change.path, change.before]));
    const sent = new Map(left.flatMap(({ path, sent: text }) => (text === undefined ? [] : [[path, text]])));
    const version = left.find((change) => change.version !== undefined)?.version;
    return this.#hasArrived(sent, withChanges(this.texts, before), this.texts, version, this.#version)
      ? new Map([...before, ...sent])
      : before;
  }

  #read(theirs: Texts, version: number): News {
    const before = this.texts;
    const arrived = this.#unanswered.findLast((sent) =>
      this.#hasArrived(sent, before, theirs, this.#version, version),
    );
    const take = () => {
      this.texts = theirs;
      this.#version = version;
      this.#unanswered = [];
      this.isUncertain = false;
    };
    return { base: arrived ? withChanges(before, arrived) : before, theirs, take };
  }

  #hasArrived(
    sent: FileChanges,
    before: Texts,
    now: Texts,
    former: number | undefined,
    version: number | undefined,
  ): boolean {
    const saves = former === undefined || version === undefined ? undefined : version - former;
    return sent.size > 0 && hasArrived({ before, sent, now, saves });
  }
}

/** The service has heard the request and done nothing. */
const isRefusal = (error: unknown): boolean =>
  error instanceof RequestError && !error.mayPass && error.status !== undefined;

export function withChanges(texts: Texts, changes: FileChanges): Texts {
  const all = new Map(texts);
  for (const [path, text] of changes) {
    if (text === null) all.delete(path);
    else all.set(path, text);
  }
  return all;
}

/** What makes the one the other. Null stands for a file that is to go. */
export function changesBetween(texts: Texts, next: Texts): FileChanges {
  const gone = [...texts.keys()].filter((path) => !next.has(path));
  const changed = [...next].filter(([path, text]) => texts.get(path) !== text);
  return new Map<string, string | null>([...changed, ...gone.map((path) => [path, null] as const)]);
}

/** A JSON document may come as an object. */
function textOf({ content }: ProjectFile): string {
  if (!content) return "";
  return typeof content === "string" ? content : JSON.stringify(content, undefined, 2);
}
