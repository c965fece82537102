import { isRecord } from "#/base/is-record";
import { generateUuid } from "#/base/uuid";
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
  | "public"
> & {
  readonly prompt: string;
  readonly author: string;
};

/** Without an author's name, the owner's id stands in its place. */
export function toChatAgent(record: AgentRecord, author?: string): ChatAgent {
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
    public: record.public,
  };
}

/** A new agent of the user's from a copied one; nothing when the value is no agent. @public */
export function parseChatAgent(value: unknown, author: string, userId: string): ChatAgent | undefined {
  if (!isRecord(value)) return undefined;
  const { agentId, name, prompt, description, icon, chatTools, startMessages } = value;
  if (!isText(agentId) || !isText(name) || !isText(prompt)) return undefined;
  const textsOf = (list: unknown) =>
    Array.isArray(list) ? list.filter((text) => isText(text) && text !== "") : [];
  return {
    agentId: generateUuid(),
    name,
    description: isText(description) ? description : undefined,
    icon: isText(icon) ? icon : undefined,
    prompt,
    chatTools: textsOf(chatTools),
    startMessages: textsOf(startMessages),
    createdAt: Date.now(),
    author,
    userId,
    isOfficial: false,
  };
}

function isText(value: unknown): value is string {
  return typeof value === "string";
}
