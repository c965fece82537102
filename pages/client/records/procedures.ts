import {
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
