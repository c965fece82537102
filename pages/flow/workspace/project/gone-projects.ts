/*
 * Keeps copies of deleted projects as records, one for each project, under keys that begin with
 * the user's id. What is read back is checked field by field, and texts that aren't strings are
 * dropped. Writing isn't awaited, so `keep` and `forget` return before the records have changed.
 */
import { fieldsOf, textOf } from "#/base/read-fields";
import type { CloudProject } from "#/pages/client/cloud-project";
import type { KeptRecords } from "#/pages/client/kept-records";
import type { Texts } from "./join/join-files";

interface GoneProject {
  readonly project: CloudProject;
  readonly texts: Texts;
}

/** Projects that somebody else has deleted while they were open here, as they were: until their user has decided. */
export class GoneProjects {
  readonly #kept: KeptRecords;
  readonly #prefix: string;

  constructor(userId: string, kept: KeptRecords) {
    this.#kept = kept;
    // The last colon keeps apart users whose ids begin alike, such as "u1" and "u12".
    this.#prefix = `zavik-project-gone:${userId}:`;
  }

  async list(): Promise<readonly GoneProject[]> {
    const records = await this.#kept.read(this.#prefix);
    return [...records.values()].flatMap((record) => {
      const { project, texts } = fieldsOf(record);
      const { id, name, conversationId } = fieldsOf(project);
      // Without an id there would be no key to forget the record by.
      if (typeof id !== "string") return [];
      const entries = Object.entries(fieldsOf(texts)).flatMap(([path, text]) =>
        typeof text === "string" ? [[path, text] as const] : [],
      );
      const read = { id, name: textOf(name) ?? "", conversationId: textOf(conversationId) };
      return { project: read, texts: new Map(entries) };
    });
  }

  keep({ project, texts }: GoneProject): void {
    // A plain object, because `list` reads the texts back by its entries.
    const record = { project, texts: Object.fromEntries(texts) };
    void this.#kept.change({ entering: [[this.#prefix + project.id, record]] });
  }

  forget(projectId: string): void {
    void this.#kept.change({ leaving: [this.#prefix + projectId] });
  }
}
