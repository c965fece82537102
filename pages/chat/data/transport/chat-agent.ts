import { withoutHidden } from "#/base/foreign-text/without-hidden";
import { isRecord } from "#/base/is-record";
import { listOf, textOf } from "#/base/read-fields";
import { publishedIconOf } from "#/pages/client/published-icons";
import type { AgentRecord } from "#/pages/client/records/agent";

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
    icon: record.isOfficial || record.public ? publishedIconOf(record.icon) : record.icon,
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

/** Agents without an order stand behind those that have one. */
export const lastOrder = 999;

/** What an agent is made of before it belongs to somebody. */
export type AgentProposal = Pick<ChatAgent, "name" | "prompt"> &
  Partial<Pick<ChatAgent, "description" | "icon" | "chatTools" | "startMessages">>;

/** Nobody uses more. */
const mostTools = 500;

/** What a copied agent consists of, as far as one can see it; nothing when the value is no agent. */
export function parseChatAgent(value: unknown): AgentProposal | undefined {
  if (!isRecord(value)) return undefined;
  const { agentId, name, prompt, description, icon, chatTools, startMessages } = value;
  if (!isText(agentId) || !isText(name) || !isText(prompt)) return undefined;
  return {
    name: withoutHidden(name),
    prompt: withoutHidden(prompt),
    description: isText(description) ? withoutHidden(description) : undefined,
    icon: textOf(icon),
    chatTools: listOf(chatTools).filter(isText).filter(Boolean).slice(0, mostTools),
    startMessages: listOf(startMessages).filter(isText).map(withoutHidden).filter(Boolean),
  };
}

const isText = (value: unknown): value is string => typeof value === "string";
