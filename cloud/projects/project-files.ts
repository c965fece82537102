/*
 * Stores the files of each project in a collection of its own and counts their version on the
 * project's record. Reads and writes go through `of`, which first makes sure that the project
 * exists and then notes who asked. Writes go through `update`, which checks the version the caller
 * knows before it touches a file. Two switches serve tests: one hands out JSON documents as
 * objects, the other edits a file as if somebody else had done it in the project that was asked
 * for last.
 */
import { z } from "zod";
import type { JsonRecord } from "#/contracts/chat-data/fields";
import type { ProjectFile, ProjectFilesUpdate, ProjectRecord } from "#/contracts/chat-data/project";
import type { OwnedRecords } from "../chat-data/owned-records";
import { HttpError } from "../http/http-error";
import type { CloudContext } from "../service";

/** The files of users' projects. Every update raises the project's version of them by one. */
export class ProjectFiles {
  readonly #context: CloudContext;
  readonly #projects: OwnedRecords<ProjectRecord>;

  /** Where a change by somebody else goes. */
  #lastAsked: readonly [userId: string, projectId: string] | undefined;
  #jsonAsObjects = false;

  constructor(context: CloudContext, projects: OwnedRecords<ProjectRecord>) {
    this.#context = context;
    this.#projects = projects;
    const { control } = context;
    control.fault(
      "project-files",
      z.strictObject({ jsonAsObjects: z.boolean().default(false) }),
      (settings) => {
        this.#jsonAsObjects = settings.jsonAsObjects;
      },
    );
    control.fault(
      "project-edit",
      z.strictObject({ path: z.string(), text: z.string().nullable() }),
      (edit) => {
        const [userId, projectId] = this.#lastAsked ?? [];
        if (!userId || !projectId) throw new HttpError(409, "Nobody has opened a project yet", "CONFLICT");
        const path = `/app/workspace/${edit.path}`;
        // A null text deletes the file, while an empty string writes an empty one.
        const change = edit.text === null ? { delete: [path] } : { upsert: { [path]: edit.text } };
        // Goes without a known version, so it can't conflict. It still raises the version, which
        // is how a client with the older one finds out.
        return { filesVersion: this.update(userId, { projectId, ...change }) };
      },
    );
  }

  /** As a client gets them: JSON documents may come as objects. */
  list(userId: string, projectId: string): ProjectFile[] {
    const files = [...this.of(userId, projectId).values()];
    if (!this.#jsonAsObjects) return files;
    // Makes new objects and leaves the stored records as they are. A `.json` file whose text
    // doesn't parse makes the whole list fail.
    return files.map((file) =>
      file.path.endsWith(".json")
        ? { ...file, content: JSON.parse(textOf(file.content)) as JsonRecord }
        : file,
    );
  }

  /** By path. */
  of(userId: string, projectId: string): Map<string, ProjectFile> {
    this.#projects.get(userId, projectId); // an unknown id must not leave an empty collection behind
    this.#lastAsked = [userId, projectId];
    return this.#context.state.collection(`project-files-${projectId}`, userId);
  }

  /** By path, whatever their content is. */
  textsOf(userId: string, projectId: string): Map<string, string> {
    return new Map([...this.of(userId, projectId)].map(([path, { content }]) => [path, textOf(content)]));
  }

  /** Writes all changes or, when the caller knows an older version, none. Answers the new version. */
  update(userId: string, update: ProjectFilesUpdate): number {
    const { projectId, upsert = {}, update: merges = {}, delete: deletions = [] } = update;
    // A project whose record has no version yet counts as version 0.
    const { filesVersion: version = 0 } = this.#projects.get(userId, projectId);
    // Leaving the version out skips the check, while null counts as 0. With version 3 stored, a
    // caller who knows 2 gets a 409, and nothing has been written by then.
    if (update.filesVersion !== undefined && (update.filesVersion ?? 0) !== version) {
      throw new HttpError(409, `The files of ${projectId} have version ${version} by now`, "CONFLICT");
    }

    const files = this.of(userId, projectId);
    const write = (path: string, content: ProjectFile["content"]) => {
      const updatedAt = this.#context.clock.now();
      // Has to be read before `set` replaces the record; a file that is written again keeps the
      // time of its creation.
      const createdAt = files.get(path)?.createdAt ?? updatedAt;
      // The size counts UTF-8 bytes, not characters: "é" is 2. Content kept as an object is
      // measured as the JSON text it would become.
      files.set(path, { path, content, size: Buffer.byteLength(textOf(content)), createdAt, updatedAt });
    };
    for (const [path, content] of Object.entries(upsert)) write(path, content);
    for (const [path, changes] of Object.entries(merges)) {
      const content = files.get(path)?.content;
      // Merges the top level only: `{ a: 1, b: 2 }` with `{ b: 3 }` becomes `{ a: 1, b: 3 }`, and
      // a nested object is replaced as a whole. A missing file, or one kept as text, contributes
      // nothing, so the changes become its content.
      write(path, { ...(typeof content === "object" ? content : undefined), ...changes });
    }
    // Upserts come first, then merges, then deletions: a merge sees what the same update has just
    // written, and a path that is also deleted ends up gone.
    for (const path of deletions) files.delete(path);

    // Rises by one for the whole update, however many files it names, even none.
    const filesVersion = version + 1;
    this.#projects.update(userId, projectId, { filesVersion });
    return filesVersion;
  }
}

function textOf(content: ProjectFile["content"]): string {
  return typeof content === "string" ? content : JSON.stringify(content);
}
