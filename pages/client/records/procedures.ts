/*
 * Assigns to each procedure the reader that turns its raw answer into a record, with undefined for
 * an answer that can't be read. Queries use the plain readers, since there is nothing to show
 * without a record. Many changes go through `changed` or `done`, which tell a change that was made
 * from an answer that makes no sense. The type check at the end rejects names that the contract
 * doesn't have, yet allows procedures to be left out.
 */
import {
  booleanOf,
  entriesReader,
  listReader,
  numberOf,
  orNull,
  otherwise,
  type Reader,
  recordOf,
  recordReader,
} from "#/base/read-fields";
import type { ProcedureName } from "#/contracts/chat-data/procedures";
import { readAgent, readAgentIds } from "./agent";
import { readApplet } from "./applet";
import { readConversation, readConversationDetail } from "./conversation";
import { readProject, readProjectFiles, readProjectFilesWithVersion } from "./project";
import { readBuiltInSkills, readSkillPackage } from "./skill";
import { readStructuredOutput } from "./structured-output";

/**
 * An entry without an `agentId` drops out, and the rest of the list remains.
 */
const readAgents = listReader(readAgent);
const readConversations = listReader(readConversation);

/** The record after a change; null where it can't be read, for the change is made all the same. */
function changed<T>(read: Reader<T>): Reader<T | null> {
  // Null means that the change was made but its record can't be shown; undefined means that the
  // answer itself is unreadable. If `updateAgent` is answered with `{}`, `readAgent` misses the
  // `agentId` and gives undefined, but `{}` is a record, so the result is null. A bare text such
  // as "ok" is neither null nor a record and stays undefined.
  return (value) => read(value) ?? (value === null || recordOf(value) ? null : undefined);
}

/** For a change that answers nothing to look at. */
const done = changed(recordOf);

/** How the answers of the chat data service are read. Pages call these procedures and no others. */
export const procedureReaders = {
  getConversation: readConversationDetail,
  createConversation: recordReader({ conversation: readConversation }),
  listConversations: readConversations,
  listChildConversations: readConversations,
  listFavoriteConversations: recordReader({
    items: entriesReader(readConversation),
    hasMore: otherwise(booleanOf, true),
  }),
  updateConversation: changed(readConversation),
  favoriteConversation: changed(readConversation),
  unfavoriteConversation: changed(readConversation),
  deleteConversation: done,
  appendMessage: done,
  appendPart: done,

  getStructuredOutput: orNull(readStructuredOutput),
  getStructuredOutputByFigureId: orNull(readStructuredOutput),

  listAgents: readAgents,
  getAgent: readAgent,
  createAgent: changed(readAgent),
  updateAgent: changed(readAgent),
  deleteAgent: done,
  listPinnedAgents: readAgentIds,
  setPinnedAgents: done,
  disableAgent: done,
  listOfficialAgents: readAgents,
  getOfficialAgent: readAgent,
  getPublicAgent: readAgent,
  forkAgent: readAgent,
  syncUpstreamAgent: readAgent,
  listPublicAgents: readAgents,

  getUserConfig: recordReader({ builtInSkills: readBuiltInSkills }),
  updateUserConfig: done,

  listSkillPackages: listReader(readSkillPackage),
  createSkillPackage: changed(readSkillPackage),
  updateSkillPackage: changed(readSkillPackage),
  deleteSkillPackage: done,

  listApplets: listReader(readApplet),
  getApplet: readApplet,
  createApplet: done,
  updateApplet: done,
  deleteApplet: done,

  listProjects: listReader(readProject),
  getProject: readProject,
  getProjectByConversationId: orNull(readProject),
  createProject: readProject,
  updateProject: done,
  deleteProject: done,
  getProjectFiles: readProjectFiles,
  getProjectFilesWithVersion: readProjectFilesWithVersion,
  updateProjectFiles: recordReader({ filesVersion: numberOf }),
} satisfies Partial<Record<ProcedureName, Reader<unknown>>>;
