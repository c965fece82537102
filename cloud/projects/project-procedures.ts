/*
 * Maps the project procedures of the chat data service to two stores: the records of projects and
 * their files. Each procedure gets its checked input and the user's id, and looks only among that
 * user's projects. The version of the files ties the stores together: it starts at 0 here,
 * `ProjectFiles` raises it, and the reading procedures compare it with the one the client has.
 */
import type { ProjectRecord } from "#/contracts/chat-data/project";
import { type OwnedRecords, pageOf } from "../chat-data/owned-records";
import type { Procedures } from "../chat-data/procedures";
import type { ProjectFiles } from "./project-files";

export function projectProcedures(projects: OwnedRecords<ProjectRecord>, files: ProjectFiles) {
  return {
    // The version stands after the spread, so a value in the input can't replace the 0.
    createProject: (input, userId) => projects.create(userId, input.projectId, { ...input, filesVersion: 0 }),
    getProject: ({ projectId }, userId) => projects.get(userId, projectId),
    getProjectByConversationId: ({ conversationId }, userId) =>
      [...projects.of(userId).values()].find((project) => project.conversationId === conversationId) ?? null,
    listProjects: ({ includeHidden, ...page }, userId) => {
      // Hidden projects go before the page is cut, so they take up no room in it.
      const shown = [...projects.of(userId).values()].filter((project) => includeHidden || !project.hidden);
      return pageOf(shown, page);
    },
    updateProject: ({ projectId, updates }, userId) => projects.update(userId, projectId, updates),
    deleteProject: ({ projectId }, userId) => {
      // The files go first, because `files.of` looks up the project and needs its record to be
      // there still. The check keeps an id the user doesn't have away from that lookup.
      if (projects.of(userId).has(projectId)) files.of(userId, projectId).clear();
      return projects.delete(userId, projectId);
    },
    getProjectFiles: ({ projectId, filesVersion }, userId) =>
      projects.get(userId, projectId).filesVersion === filesVersion
        ? undefined
        : files.list(userId, projectId),
    getProjectFilesWithVersion: ({ projectId, filesVersion }, userId) => {
      const { filesVersion: version = 0 } = projects.get(userId, projectId);
      // A client at version 4 of 4 gets undefined, which means that nothing has changed; a client
      // at 3 gets all files again, not just the changed ones.
      return version === filesVersion
        ? undefined
        : { files: files.list(userId, projectId), filesVersion: version };
    },
    updateProjectFiles: (input, userId) => ({ success: true, filesVersion: files.update(userId, input) }),
  } satisfies Partial<Procedures>;
}
