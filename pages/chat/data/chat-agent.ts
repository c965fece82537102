/*
 * Narrows a stored agent record to what the chat shows, and settles the two fields that may lack a
 * usable value. Fields are copied one by one, so whatever else the record holds stays behind,
 * while lists and objects are shared with the record rather than cloned.
 */
import type { AgentRecord } from "#/contracts/chat-data/agent";

/** An agent as the chat shows it. */
export type ChatAgent = Pick<
  AgentRecord,
  | "agentId"
  | "name"
  | "description"
  | "icon"
  | "chatTools"
  | "startMessages"
  | "slotConfig"
  | "examples"
  | "welcomeText"
  | "isQuickAccess"
  | "quickAccessOrder"
  | "createdAt"
  | "isOfficial"
  | "lang"
  | "userId"
  | "timing"
  | "disabled"
> & {
  /**
   * An empty string when the record has no prompt, so readers need no check for undefined.
   */
  readonly prompt: string;
  readonly author: string;
};

/** Without an author's name, the owner's id stands in its place. */
export function toChatAgent(record: AgentRecord, author?: string): ChatAgent {
  // An empty author counts as missing too: "" with the userId "u1" gives "u1".
  return {
    agentId: record.agentId,
    name: record.name,
    description: record.description,
    prompt: record.prompt || "",
    icon: record.icon,
    chatTools: record.chatTools,
    startMessages: record.startMessages,
    slotConfig: record.slotConfig,
    examples: record.examples,
    welcomeText: record.welcomeText,
    isQuickAccess: record.isQuickAccess,
    quickAccessOrder: record.quickAccessOrder,
    author: author || record.userId,
    createdAt: record.createdAt,
    isOfficial: record.isOfficial,
    lang: record.lang,
    userId: record.userId,
    timing: record.timing,
    disabled: record.disabled,
  };
}
