import { isRecord } from "#/base/is-record";
import { type ChatAgent, lastOrder } from "../transport/chat-agent";

export const agentToJson = (agent: ChatAgent): string => JSON.stringify(agent, null, 2);

const texts = ["description", "timing", "icon", "welcomeText"] as const;
const textLists = ["chatTools", "startMessages"] as const;
const lists = ["slotConfig", "examples"] as const;
const flags = ["public", "isQuickAccess"] as const;

/**
 * Reads what an agent's owner has made of its record. Nothing when that is no agent; text that is no JSON fails. Whose it
 * is and since when can't be changed.
 */
export function readAgentJson(json: string, agent: ChatAgent): ChatAgent | undefined {
  const value: unknown = JSON.parse(json);
  if (!isRecord(value) || !value["name"] || !isText(value["name"]) || !isText(value["prompt"])) {
    return undefined;
  }
  if (texts.some((field) => field in value && !isText(value[field]))) return undefined;
  if (textLists.some((field) => field in value && !isTextList(value[field]))) return undefined;

  const { agentId, userId, author, createdAt, isOfficial, lang } = agent;
  const fixed = { agentId, userId, author, createdAt, isOfficial, lang };
  // The service keeps what an update leaves out, so a field that is gone is sent empty.
  const had = (field: keyof ChatAgent) => agent[field] !== undefined;
  const gone = Object.fromEntries([
    ...texts.filter(had).map((field) => [field, ""]),
    ...lists.filter(had).map((field) => [field, []]),
    ...flags.filter(had).map((field) => [field, false]),
    ...(had("quickAccessOrder") ? [["quickAccessOrder", lastOrder]] : []),
  ]) as Partial<ChatAgent>;
  return { chatTools: [], startMessages: [], ...gone, ...value, ...fixed } as unknown as ChatAgent;
}

const isText = (value: unknown): value is string => typeof value === "string";
const isTextList = (value: unknown) => Array.isArray(value) && value.every(isText);
