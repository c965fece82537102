/*
 * Plays a service that stores one project's files in memory, with failures and delays that can
 * change while it runs. A call is noted by name, travels, may be refused, does its work, travels
 * back and may lose its answer. All connections share the files, the version and the source of
 * random numbers, so that clients on different connections can get into each other's way.
 */
import { sleep } from "#/base/sleep";
import type { ProjectFilesUpdate, ProjectRecord } from "#/contracts/chat-data/project";
import type { CallProcedure } from "#/pages/client/call-procedure";
import { ConnectionError } from "#/pages/client/connection-error";
import { RequestError } from "#/pages/client/request-error";

const record: ProjectRecord = {
  projectId: "project",
  userId: "user",
  name: "Tea",
  createdAt: 1,
  updatedAt: 1,
};

export interface Faults {
  /** How often a call fails, from 0 to 1: before its work is done, or after. */
  refuse: number;
  /**
   * The work is done all the same: the caller gets a ConnectionError although the files may have
   * changed.
   */
  loseAnswer: number;
  /**
   * The longest sleep for one way. A call travels there and back, so 100 can add up to 200 ms.
   */
  latencyMs: number;
}

/** The files of one project at a service that has a bad day. */
export class FaultyCloud {
  /**
   * A change made directly in here leaves the version as it was; `edit` raises it.
   */
  readonly files: Map<string, string>;
  /** Those of `call`; others may have a connection of their own. */
  faults: Faults = { refuse: 0, loseAnswer: 0, latencyMs: 0 };
  /** The names of all calls. */
  readonly calls: string[] = [];
  /** Somebody has deleted the project. */
  isGone = false;
  readonly call: CallProcedure;
  readonly #random: () => number;
  #version = 0;

  constructor(files: Readonly<Record<string, string>>, random: () => number = Math.random) {
    this.files = new Map(Object.entries(files));
    this.#random = random;
    this.call = this.connect(() => this.faults);
  }

  /**
   * The faults are asked for again at each step, so a change of them also counts for calls under
   * way.
   */
  connect(faults: () => Faults): CallProcedure {
    const travel = async () => {
      const { latencyMs } = faults();
      if (latencyMs > 0) await sleep(Math.ceil(this.#random() * latencyMs));
    };
    return (async (name, input) => {
      this.calls.push(name);
      await travel();
      // This comes before the work, so a refused call leaves files and version untouched. With
      // numbers from 0 to below 1, a rate of 0 refuses nothing and 1 everything.
      if (this.#random() < faults().refuse) throw new RequestError("Request failed with status 500: ", 500);
      const answer = this.#answer(name, input);
      await travel();
      if (this.#random() < faults().loseAnswer) throw new ConnectionError("The connection broke");
      return answer;
    }) as CallProcedure;
  }

  /** Somebody else writes a file, or removes it. */
  edit(path: string, text: string | null): void {
    // An update that still names the former version is answered with 409 from now on.
    this.#version++;
    if (text === null) this.files.delete(path);
    else this.files.set(path, text);
  }

  #answer(name: string, input: object): unknown {
    if (this.isGone) throw new RequestError("Request failed with status 404: ", 404);
    if (name === "getProject") return { ...record, filesVersion: this.#version };
    if (name === "getProjectFiles") return this.#listFiles();
    if (name === "getProjectFilesWithVersion")
      return { files: this.#listFiles(), filesVersion: this.#version };
    if (name !== "updateProjectFiles") throw new Error(`Nobody serves ${name}`);
    const { filesVersion, upsert = {}, delete: deleted = [] } = input as ProjectFilesUpdate;
    // Without a version an update is taken whatever has happened since. Null counts as 0, the
    // version before the first change.
    if (filesVersion !== undefined && (filesVersion ?? 0) !== this.#version)
      throw new RequestError("Request failed with status 409: ", 409);
    // Texts are set before files are deleted, so a path in both ends up deleted.
    for (const [path, text] of Object.entries(upsert)) this.files.set(path, text as string);
    for (const path of deleted) this.files.delete(path);
    return { success: true, filesVersion: ++this.#version };
  }

  #listFiles(): unknown {
    return [...this.files].map(([path, content]) => ({ path, content, size: 1, createdAt: 1, updatedAt: 1 }));
  }
}
