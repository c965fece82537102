/*
 * Ties each procedure name of the chat data service to an HTTP method, an input schema and an
 * output schema. The small key and page schemas come first and are extended per procedure, mostly
 * with an `updates` or `message` field beside the key. The types at the end are all derived from
 * the table, so adding or changing an entry there also changes what callers may send and expect.
 * Nothing here sends or handles a request; the schemas take effect where a client or server parses
 * with them.
 */
import { z } from "zod";
import {
  AgentIdListRecord,
  AgentInput,
  AgentPatch,
  AgentRecord,
  OfficialAgentInput,
  OfficialAgentPatch,
} from "./agent";
import {
  ApiAppletPatch,
  ApiAppletRecord,
  AppletPatch,
  AppletRecord,
  AutomationPatch,
  AutomationRecord,
} from "./applet";
import {
  BatchDeleteInput,
  BatchDeleteResult,
  ConversationCreateInput,
  ConversationDetail,
  ConversationPatch,
  ConversationRecord,
  ConversationRecordWithoutHistory,
  ConversationSummary,
  HistoryRecord,
} from "./conversation";
import { JsonRecord, Language, PageQuery, SuccessResult } from "./fields";
import {
  ChatMessageRecord,
  DeltaBatchResult,
  MessageInput,
  MessagePartDelta,
  MessagePatch,
  MessageStamp,
  PartUpdateOps,
} from "./message";
import { StoredPart } from "./part";
import {
  ProjectFile,
  ProjectFilesQuery,
  ProjectFilesUpdate,
  ProjectFilesUpdateResult,
  ProjectFilesWithVersion,
  ProjectInput,
  ProjectPatch,
  ProjectRecord,
} from "./project";
import {
  ChatWelcomeConfig,
  PromptExample,
  PromptExampleInput,
  PromptExamplePatch,
  PromptExampleQuery,
} from "./prompt-example";
import {
  SkillPackageInput,
  SkillPackagePatch,
  SkillPackageRecord,
  UserConfig,
  UserConfigPatch,
} from "./skill";
import {
  StructuredOutputPut,
  StructuredOutputRecord,
  StructuredOutputStamp,
  StructuredOutputStoreRecord,
} from "./structured-output";

/**
 * The type parameters keep the exact schemas of each entry; typed as plain z.ZodType, they would
 * leave ProcedureInput and ProcedureOutput with nothing to derive from. Reads such as getAgent are
 * POSTs too, so the method doesn't tell whether a procedure writes.
 */
function post<Input extends z.ZodType, Output extends z.ZodType>(input: Input, output: Output) {
  return { method: "POST", input, output } as const;
}

/** A GET carries its input in the address: one parameter for each present field. */
function get<Input extends z.ZodType, Output extends z.ZodType>(input: Input, output: Output) {
  // `as const` keeps the method's type at "GET" instead of string, which GetProcedureName tests
  // for. Input from the address arrives as text, so a number field needs coercion, as filesVersion
  // has in ProjectFilesQuery: "3" becomes 3.
  return { method: "GET", input, output } as const;
}

/**
 * A procedure without input still takes an object: {} passes, undefined fails. listPinnedAgents
 * answers a record with a userId although its input names no user, so the user has to be known
 * from outside the input.
 */
const none = z.object({});
/**
 * `extend` returns a new schema and leaves this one as it is, so the key schemas can be shared. In
 * an update the key stands beside the changes: { agentId: "a1", updates: { name: "New" } }.
 */
const byAgent = z.object({ agentId: z.string() });
/**
 * The records of applets, automations and API applets differ only in their key field, so each
 * needs its own key schema: getAutomation refuses an input that has only an appletId.
 */
const byApplet = z.object({ appletId: z.string() });
const byAutomation = z.object({ automationId: z.string() });
const byApiApplet = z.object({ apiAppletId: z.string() });
const byConversation = z.object({ conversationId: z.string() });
/**
 * A message is addressed by both ids; the messageId alone is refused.
 */
const byMessage = byConversation.extend({ messageId: z.string() });
const byPackage = z.object({ packageName: z.string() });
/**
 * Also the input of getConversationByProjectId, which may answer null. getProject has no null in
 * its output, so a project that isn't found can't be answered that way.
 */
const byProject = z.object({ projectId: z.string() });
const byExample = z.object({ exampleId: z.string() });
/**
 * An empty array is valid. Unlike BatchDeleteInput, this sets no upper bound and doesn't refuse
 * repeated ids.
 */
const agentIds = z.object({ agentIds: z.array(z.string()) });
/**
 * A bare shape and not a schema, because `extend` takes a shape. The default gives the record the
 * `data` it requires: createApplet with { appletId: "a1" } parses to { appletId: "a1", data: {} }.
 */
const itemData = { data: JsonRecord.default({}) };
/**
 * The default replaces only an absent language; null or one that Language doesn't list is an
 * error.
 */
const languageQuery = z.object({ lang: Language.default("en") });
/**
 * After parsing, these lists have a language in every case. listPublicAgents leaves `lang`
 * optional without a default, so there its absence reaches the handler.
 */
const officialPage = PageQuery.extend({ lang: Language.default("en") });
/**
 * The `limit` here replaces the one from PageQuery entirely, so its range has to be repeated. {}
 * parses to { limit: 100 }, while 0 and 101 fail. listChildConversations extends PageQuery
 * directly, and there an absent limit stays undefined.
 */
const conversationPage = PageQuery.extend({
  agentId: z.string().optional(),
  /** Also those of a type besides the plain one. */
  includeAllTypes: z.boolean().optional(),
  limit: z.int().min(1).max(100).default(100),
});

/**
 * Every procedure of the chat data service. Each is one request to the service's base address, "/" and the name: a
 * POST's body is the bare input, the answer's body the bare output.
 */
export const chatDataServiceContract = {
  createAgent: post(AgentInput, AgentRecord),
  getAgent: post(byAgent, AgentRecord),
  listAgents: post(PageQuery, z.array(AgentRecord)),
  updateAgent: post(byAgent.extend({ updates: AgentPatch }), AgentRecord),
  deleteAgent: post(byAgent, SuccessResult),
  getPublicAgent: post(byAgent, AgentRecord),
  forkAgent: post(z.object({ sourceAgentId: z.string(), newAgentId: z.string() }), AgentRecord),
  syncUpstreamAgent: post(byAgent, AgentRecord),
  listPublicAgents: post(PageQuery.extend({ lang: Language.optional() }), z.array(AgentRecord)),
  createOfficialAgent: post(OfficialAgentInput, AgentRecord),
  getOfficialAgent: post(byAgent, AgentRecord),
  listOfficialAgents: post(officialPage, z.array(AgentRecord)),
  updateOfficialAgent: post(byAgent.extend({ updates: OfficialAgentPatch }), AgentRecord),
  deleteOfficialAgent: post(byAgent, SuccessResult),
  listBuiltinAgents: post(officialPage, z.array(AgentRecord)),

  listPinnedAgents: post(none, AgentIdListRecord),
  setPinnedAgents: post(agentIds, AgentIdListRecord),
  listDisabledAgents: post(none, AgentIdListRecord),
  setDisabledAgents: post(agentIds, AgentIdListRecord),
  disableAgent: post(byAgent.extend({ disabled: z.boolean().optional() }), AgentIdListRecord),

  createApplet: post(byApplet.extend(itemData), AppletRecord),
  getApplet: post(byApplet, AppletRecord),
  listApplets: post(PageQuery, z.array(AppletRecord)),
  updateApplet: post(byApplet.extend({ updates: AppletPatch }), AppletRecord),
  deleteApplet: post(byApplet, SuccessResult),
  createAutomation: post(byAutomation.extend(itemData), AutomationRecord),
  getAutomation: post(byAutomation, AutomationRecord),
  listAutomations: post(PageQuery, z.array(AutomationRecord)),
  updateAutomation: post(byAutomation.extend({ updates: AutomationPatch }), AutomationRecord),
  deleteAutomation: post(byAutomation, SuccessResult),
  createApiApplet: post(byApiApplet.extend(itemData), ApiAppletRecord),
  getApiApplet: post(byApiApplet, ApiAppletRecord),
  listApiApplets: post(PageQuery, z.array(ApiAppletRecord)),
  updateApiApplet: post(byApiApplet.extend({ updates: ApiAppletPatch }), ApiAppletRecord),
  deleteApiApplet: post(byApiApplet, SuccessResult),

  createConversation: post(ConversationCreateInput, ConversationDetail),
  getConversation: post(byConversation, ConversationDetail),
  getHistoryRecord: post(byConversation, z.object({ historyRecord: HistoryRecord.optional() })),
  listConversations: post(conversationPage, z.array(ConversationSummary)),
  listChildConversations: post(
    PageQuery.extend({ parentConversationId: z.string().min(1) }),
    z.array(ConversationSummary),
  ),
  listFavoriteConversations: post(
    conversationPage,
    z.object({ items: z.array(ConversationSummary), hasMore: z.boolean() }),
  ),
  getConversationByProjectId: post(byProject, ConversationSummary.nullable()),
  favoriteConversation: post(byConversation, ConversationRecord),
  unfavoriteConversation: post(byConversation, ConversationRecord),
  updateConversation: post(
    byConversation.extend({ updates: ConversationPatch }),
    ConversationRecordWithoutHistory,
  ),
  deleteConversation: post(byConversation, SuccessResult),
  batchDeleteConversations: post(BatchDeleteInput, BatchDeleteResult),
  deleteMessagesAfter: post(byMessage, z.object({ deletedCount: z.int().min(0) })),
  appendMessage: post(byConversation.extend({ message: MessageInput }), ChatMessageRecord),
  appendMessageDeltas: post(
    byMessage.extend({ batchId: z.string(), deltas: z.array(MessagePartDelta).min(1) }),
    DeltaBatchResult,
  ),
  appendPart: post(byMessage.extend({ parts: z.array(StoredPart).min(1) }), MessageStamp),
  updateMessage: post(byMessage.extend({ message: MessagePatch }), ChatMessageRecord),
  updatePart: post(
    byMessage
      .extend({ partId: z.string(), ...PartUpdateOps.shape })
      .refine(({ set, push, pull }) => set ?? push ?? pull, {
        error: "必须提供 set、push 或 pull 中至少一个操作",
      }),
    MessageStamp,
  ),

  ensureStructuredOutputStore: post(
    z.object({ rootConversationId: z.string() }),
    StructuredOutputStoreRecord,
  ),
  putStructuredOutput: post(StructuredOutputPut, StructuredOutputStamp),
  getStructuredOutput: post(
    z.object({ storeId: z.string(), outputId: z.string() }),
    StructuredOutputRecord.nullable(),
  ),
  getStructuredOutputByFigureId: post(
    z.object({ storeId: z.string(), figureId: z.string() }),
    StructuredOutputRecord.nullable(),
  ),
  listStructuredOutputs: post(
    z.object({ storeId: z.string(), outputIds: z.array(z.string()).optional() }),
    z.object({ outputs: z.array(StructuredOutputRecord) }),
  ),

  getUserConfig: post(none, UserConfig),
  updateUserConfig: post(z.object({ updates: UserConfigPatch }), UserConfig),

  createSkillPackage: post(SkillPackageInput, SkillPackageRecord),
  getSkillPackage: post(byPackage, SkillPackageRecord),
  listSkillPackages: post(PageQuery, z.array(SkillPackageRecord)),
  updateSkillPackage: post(byPackage.extend({ updates: SkillPackagePatch }), SkillPackageRecord),
  deleteSkillPackage: post(byPackage, SuccessResult),

  createProject: post(ProjectInput, ProjectRecord),
  getProject: post(byProject, ProjectRecord),
  getProjectByConversationId: post(byConversation, ProjectRecord.nullable()),
  listProjects: post(PageQuery.extend({ includeHidden: z.boolean().optional() }), z.array(ProjectRecord)),
  updateProject: post(byProject.extend({ updates: ProjectPatch }), ProjectRecord),
  deleteProject: post(byProject, SuccessResult),
  getProjectFiles: get(ProjectFilesQuery, z.array(ProjectFile)),
  getProjectFilesWithVersion: get(ProjectFilesQuery, ProjectFilesWithVersion),
  updateProjectFiles: post(ProjectFilesUpdate, ProjectFilesUpdateResult),

  listPromptExamples: get(PromptExampleQuery, z.array(PromptExample)),
  getPromptExample: post(byExample, PromptExample),
  createPromptExample: post(PromptExampleInput, PromptExample),
  updatePromptExample: post(byExample.extend({ updates: PromptExamplePatch }), PromptExample),
  deletePromptExample: post(byExample, SuccessResult),

  getChatWelcome: post(languageQuery, ChatWelcomeConfig),
  setChatWelcome: post(languageQuery.extend({ items: ChatWelcomeConfig.shape.items }), ChatWelcomeConfig),
};

/**
 * Works because the table has no type annotation; a general one, such as a record by string, would
 * lose the names and the schema of each entry.
 */
export type ChatDataServiceContract = typeof chatDataServiceContract;
export type ProcedureName = keyof ChatDataServiceContract;

/** What a caller sends; fields with a default may be left out. */
export type ProcedureInput<Name extends ProcedureName> = z.input<ChatDataServiceContract[Name]["input"]>;
/**
 * The type after parsing, for success only. For deleteAgent it is { success: true }; for
 * getProjectByConversationId it includes null, which callers must handle.
 */
export type ProcedureOutput<Name extends ProcedureName> = z.output<ChatDataServiceContract[Name]["output"]>;

/** The few procedures that are GETs. A client that lists them by this type can't miss one. */
export type GetProcedureName = {
  /**
   * Maps each name to itself or to never; indexing the result with ProcedureName then makes a
   * union, in which never disappears. getProjectFiles stays, getAgent becomes never and drops out.
   * An entry built with `get` joins the union without a change here.
   */
  [Name in ProcedureName]: ChatDataServiceContract[Name]["method"] extends "GET" ? Name : never;
}[ProcedureName];
