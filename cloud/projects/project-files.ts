import type { ProjectFile, ProjectFilesUpdate, ProjectRecord } from "#/contracts/chat-data/project";
import type { OwnedRecords } from "../chat-data/owned-records";
import { HttpError } from "../http/http-error";
import type { CloudContext } from "../service";

/** The files of users' projects. Every update raises the project's version of them by one. */
export class ProjectFiles {
  readonly #context: CloudContext;
  readonly #projects: OwnedRecords<ProjectRecord>;

  constructor(context: CloudContext, projects: OwnedRecords<ProjectRecord>) {
    this.#context = context;
    this.#projects = projects;
  }

  /** By path. */
  of(userId: string, projectId: string): Map<string, ProjectFile> {
    this.#projects.get(userId, projectId); // an unknown id must not leave an empty collection behind
    return this.#context.state.collection(`project-files-${projectId}`, userId);
  }

  /** Writes all changes or, when the caller knows an older version, none. Answers the new version. */
  update(userId: string, update: ProjectFilesUpdate): number {
    const { projectId, upsert = {}, update: merges = {}, delete: deletions = [] } = update;
    const { filesVersion: version = 0 } = this.#projects.get(userId, projectId);
    if (update.filesVersion !== undefined && (update.filesVersion ?? 0) !== version) {
      throw new HttpError(409, `The files of ${projectId} have version ${version} by now`, "CONFLICT");
    }

    const files = this.of(userId, projectId);
    const write = (path: string, content: ProjectFile["content"]) => {
      const updatedAt = this.#context.clock.now();
      const text = typeof content === "string" ? content : JSON.stringify(content);
      const createdAt = files.get(path)?.createdAt ?? updatedAt;
      files.set(path, { path, content, size: Buffer.byteLength(text), createdAt, updatedAt });
    };
    for (const [path, content] of Object.entries(upsert)) write(path, content);
    for (const [path, changes] of Object.entries(merges)) {
      const content = files.get(path)?.content;
      write(path, { ...(typeof content === "object" ? content : undefined), ...changes });
    }
    for (const path of deletions) files.delete(path);

    const filesVersion = version + 1;
    this.#projects.update(userId, projectId, { filesVersion });
    return filesVersion;
  }
}
