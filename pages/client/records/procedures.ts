import {
  anythingOf,
  booleanOf,
  entriesReader,
  listReader,
  otherwise,
  type Reader,
  recordOf,
  recordReader,
} from "#/base/read-fields";
import type { ProcedureName, ProcedureOutput } from "#/contracts/chat-data/procedures";
import { readConversation, readConversationDetail } from "./conversation";
import { unread } from "./unread";

const readConversations = listReader(readConversation);

/** The record after a change; null where it can't be read, for the change is made all the same. */
function changed<T>(read: Reader<T>): Reader<T | null> {
  return (value) => read(value) ?? (value === null || recordOf(value) ? null : undefined);
}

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
  deleteConversation: anythingOf,
  appendMessage: anythingOf,
  appendPart: anythingOf,

  getStructuredOutput: unread<ProcedureOutput<"getStructuredOutput">>,
  getStructuredOutputByFigureId: unread<ProcedureOutput<"getStructuredOutputByFigureId">>,

  listAgents: unread<ProcedureOutput<"listAgents">>,
  getAgent: unread<ProcedureOutput<"getAgent">>,
  createAgent: unread<ProcedureOutput<"createAgent">>,
  updateAgent: unread<ProcedureOutput<"updateAgent">>,
  deleteAgent: unread<ProcedureOutput<"deleteAgent">>,
  listPinnedAgents: unread<ProcedureOutput<"listPinnedAgents">>,
  setPinnedAgents: unread<ProcedureOutput<"setPinnedAgents">>,
  disableAgent: unread<ProcedureOutput<"disableAgent">>,
  listOfficialAgents: unread<ProcedureOutput<"listOfficialAgents">>,
  getOfficialAgent: unread<ProcedureOutput<"getOfficialAgent">>,
  getPublicAgent: unread<ProcedureOutput<"getPublicAgent">>,
  forkAgent: unread<ProcedureOutput<"forkAgent">>,
  syncUpstreamAgent: unread<ProcedureOutput<"syncUpstreamAgent">>,
  listPublicAgents: unread<ProcedureOutput<"listPublicAgents">>,

  getUserConfig: unread<ProcedureOutput<"getUserConfig">>,
  updateUserConfig: unread<ProcedureOutput<"updateUserConfig">>,

  listSkillPackages: unread<ProcedureOutput<"listSkillPackages">>,
  createSkillPackage: unread<ProcedureOutput<"createSkillPackage">>,
  updateSkillPackage: unread<ProcedureOutput<"updateSkillPackage">>,
  deleteSkillPackage: unread<ProcedureOutput<"deleteSkillPackage">>,

  listPromptExamples: unread<ProcedureOutput<"listPromptExamples">>,

  listApplets: unread<ProcedureOutput<"listApplets">>,
  getApplet: unread<ProcedureOutput<"getApplet">>,
  createApplet: unread<ProcedureOutput<"createApplet">>,
  updateApplet: unread<ProcedureOutput<"updateApplet">>,
  deleteApplet: unread<ProcedureOutput<"deleteApplet">>,

  listProjects: unread<ProcedureOutput<"listProjects">>,
  getProject: unread<ProcedureOutput<"getProject">>,
  getProjectByConversationId: unread<ProcedureOutput<"getProjectByConversationId">>,
  createProject: unread<ProcedureOutput<"createProject">>,
  updateProject: unread<ProcedureOutput<"updateProject">>,
  deleteProject: unread<ProcedureOutput<"deleteProject">>,
  getProjectFiles: unread<ProcedureOutput<"getProjectFiles">>,
  getProjectFilesWithVersion: unread<ProcedureOutput<"getProjectFilesWithVersion">>,
  updateProjectFiles: unread<ProcedureOutput<"updateProjectFiles">>,
} satisfies Partial<Record<ProcedureName, Reader<unknown>>>;
