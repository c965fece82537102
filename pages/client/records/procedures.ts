import {
  anythingOf,
  booleanOf,
  entriesReader,
  listReader,
  orNull,
  otherwise,
  type Reader,
  recordOf,
  recordReader,
} from "#/base/read-fields";
import type { ProcedureName, ProcedureOutput } from "#/contracts/chat-data/procedures";
import { readAgent, readAgentIds } from "./agent";
import { readConversation, readConversationDetail } from "./conversation";
import { readBuiltInSkills, readSkillPackage } from "./skill";
import { readStructuredOutput } from "./structured-output";
import { unread } from "./unread";

const readAgents = listReader(readAgent);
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

  getStructuredOutput: orNull(readStructuredOutput),
  getStructuredOutputByFigureId: orNull(readStructuredOutput),

  listAgents: readAgents,
  getAgent: readAgent,
  createAgent: changed(readAgent),
  updateAgent: changed(readAgent),
  deleteAgent: anythingOf,
  listPinnedAgents: readAgentIds,
  setPinnedAgents: anythingOf,
  disableAgent: anythingOf,
  listOfficialAgents: readAgents,
  getOfficialAgent: readAgent,
  getPublicAgent: readAgent,
  forkAgent: readAgent,
  syncUpstreamAgent: readAgent,
  listPublicAgents: readAgents,

  getUserConfig: recordReader({ builtInSkills: readBuiltInSkills }),
  updateUserConfig: anythingOf,

  listSkillPackages: listReader(readSkillPackage),
  createSkillPackage: changed(readSkillPackage),
  updateSkillPackage: changed(readSkillPackage),
  deleteSkillPackage: anythingOf,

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
