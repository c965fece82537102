/*
 * Builds the procedures by which a user's own things are created, read, listed, changed and
 * deleted. Each kind has a store of its own, and every call passes the user's id to it, so a
 * procedure works on the records of the user who asks. Most procedures hand straight on to their
 * store; settings and projects do more. Settings come into being when first asked for, and
 * projects carry files with a version that tells clients whether their copy is current.
 */
import type { AppletRecord, AutomationRecord } from "#/contracts/chat-data/applet";
import type { ProjectRecord } from "#/contracts/chat-data/project";
import type { SkillPackageRecord, UserConfig } from "#/contracts/chat-data/skill";
import type { CloudContext } from "../service";
import { OwnedRecords, pageOf } from "./owned-records";
import type { Procedures } from "./procedures";
import { ProjectFiles } from "./project-files";

/** What a user keeps beside the conversations: applets, automations, skills, projects and settings. */
export function workspaceProcedures(context: CloudContext) {
  const applets = new OwnedRecords<AppletRecord>(context, "applet");
  const automations = new OwnedRecords<AutomationRecord>(context, "automation");
  const skillPackages = new OwnedRecords<SkillPackageRecord>(context, "skill-package");
  const configs = new OwnedRecords<UserConfig>(context, "user-config");
  const projects = new OwnedRecords<ProjectRecord>(context, "project");
  // Shares the store of projects, since the version of the files stands in the project's record.
  const files = new ProjectFiles(context, projects);

  // A user has one settings record, under the user's own id, created empty at the first call.
  const configOf = (userId: string) => configs.of(userId).get(userId) ?? configs.create(userId, userId, {});

  return {
    createApplet: (input, userId) => applets.create(userId, input.appletId, input),
    getApplet: ({ appletId }, userId) => applets.get(userId, appletId),
    listApplets: (page, userId) => applets.list(userId, page),
    updateApplet: ({ appletId, updates }, userId) => applets.update(userId, appletId, updates),
    deleteApplet: ({ appletId }, userId) => applets.delete(userId, appletId),

    createAutomation: (input, userId) => automations.create(userId, input.automationId, input),
    getAutomation: ({ automationId }, userId) => automations.get(userId, automationId),
    listAutomations: (page, userId) => automations.list(userId, page),
    updateAutomation: ({ automationId, updates }, userId) =>
      automations.update(userId, automationId, updates),
    deleteAutomation: ({ automationId }, userId) => automations.delete(userId, automationId),

    // Packages go by name instead of an id, so the name is what later calls have to give.
    createSkillPackage: (input, userId) => skillPackages.create(userId, input.packageName, input),
    getSkillPackage: ({ packageName }, userId) => skillPackages.get(userId, packageName),
    listSkillPackages: (page, userId) => skillPackages.list(userId, page),
    updateSkillPackage: ({ packageName, updates }, userId) =>
      skillPackages.update(userId, packageName, updates),
    deleteSkillPackage: ({ packageName }, userId) => skillPackages.delete(userId, packageName),

    getUserConfig: (_, userId) => configOf(userId),
    updateUserConfig: ({ updates }, userId) => {
      // Called for its effect: a user who never read the settings gets a record here for the
      // update to change.
      configOf(userId);
      return configs.update(userId, userId, updates);
    },

    // The version stands after the input, so a new project starts at 0 whatever the client sent.
    createProject: (input, userId) => projects.create(userId, input.projectId, { ...input, filesVersion: 0 }),
    getProject: ({ projectId }, userId) => projects.get(userId, projectId),
    // Gives the first match among the user's projects, or null for a conversation without one.
    getProjectByConversationId: ({ conversationId }, userId) =>
      [...projects.of(userId).values()].find((project) => project.conversationId === conversationId) ?? null,
    listProjects: ({ includeHidden, ...page }, userId) => {
      // Hidden projects are left out before the page is cut, so they don't take up places on it.
      const shown = [...projects.of(userId).values()].filter((project) => includeHidden || !project.hidden);
      return pageOf(shown, page);
    },
    updateProject: ({ projectId, updates }, userId) => projects.update(userId, projectId, updates),
    deleteProject: ({ projectId }, userId) => {
      // Files are cleared while their project is still there, and left alone if the user has no
      // such project.
      if (projects.of(userId).has(projectId)) files.of(userId, projectId).clear();
      return projects.delete(userId, projectId);
    },
    // With the project at version 3, a client that names 3 gets undefined and keeps its files; one
    // that names 2 gets the whole list, not just the changes.
    getProjectFiles: ({ projectId, filesVersion }, userId) =>
      projects.get(userId, projectId).filesVersion === filesVersion
        ? undefined
        : [...files.of(userId, projectId).values()],
    updateProjectFiles: (input, userId) => ({ success: true, filesVersion: files.update(userId, input) }),
  } satisfies Partial<Procedures>;
}
