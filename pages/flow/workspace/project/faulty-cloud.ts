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

/** The files of one project at a service that has a bad day. */
export class FaultyCloud {
  readonly files: Map<string, string>;
  /** How often a call fails, from 0 to 1: before its work is done, or after. */
  faults = { refuse: 0, loseAnswer: 0, latencyMs: 0 };
  /** The names of all calls. */
  readonly calls: string[] = [];
  readonly #random: () => number;
  #version = 0;

  constructor(files: Readonly<Record<string, string>>, random: () => number = Math.random) {
    this.files = new Map(Object.entries(files));
    this.#random = random;
  }

  readonly call = (async (name, input) => {
    this.calls.push(name);
    await this.#travel();
    if (this.#random() < this.faults.refuse) throw new RequestError("Request failed with status 500: ", 500);
    const answer = this.#answer(name, input);
    await this.#travel();
    if (this.#random() < this.faults.loseAnswer) throw new ConnectionError("The connection broke");
    return answer;
  }) as CallProcedure;

  /** Somebody else writes a file, or removes it. */
  edit(path: string, text: string | null): void {
    this.#version++;
    if (text === null) this.files.delete(path);
    else this.files.set(path, text);
  }

  #answer(name: string, input: object): unknown {
    if (name === "getProject") return { ...record, filesVersion: this.#version };
    if (name === "getProjectFiles") {
      return [...this.files].map(([path, content]) => ({
        path,
        content,
        size: 1,
        createdAt: 1,
        updatedAt: 1,
      }));
    }
    if (name !== "updateProjectFiles") throw new Error(`Nobody serves ${name}`);
    const { upsert = {}, delete: deleted = [] } = input as ProjectFilesUpdate;
    for (const [path, text] of Object.entries(upsert)) this.files.set(path, text as string);
    for (const path of deleted) this.files.delete(path);
    return { success: true, filesVersion: ++this.#version };
  }

  async #travel(): Promise<void> {
    if (this.faults.latencyMs > 0) await sleep(Math.ceil(this.#random() * this.faults.latencyMs));
  }
}
