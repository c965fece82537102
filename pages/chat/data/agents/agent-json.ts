import { deepEqual } from "#/base/equality";
import { isRecord } from "#/base/is-record";
import { type ChatAgent, lastOrder } from "../transport/chat-agent";

export const agentToJson = (agent: ChatAgent): string => JSON.stringify(agent, null, 2);

const texts = ["description", "timing", "icon", "welcomeText"] as const;
const textLists = ["chatTools", "startMessages"] as const;
const lists = ["slotConfig", "examples"] as const;
const flags = ["public", "isQuickAccess"] as const;

const editable = ["name", "prompt", ...texts, ...textLists, ...lists, ...flags, "quickAccessOrder"] as const;

/**
 * Reads which fields of an agent's record its owner has changed. Nothing when what they have written is no agent; text that
 * is no JSON fails. Whose the agent is and since when can't be changed.
 */
export function readAgentJson(json: string, agent: ChatAgent): Partial<ChatAgent> | undefined {
  const value: unknown = JSON.parse(json);
  if (!isRecord(value) || !value["name"] || !isText(value["name"]) || !isText(value["prompt"])) {
    return undefined;
  }
  if (texts.some((field) => field in value && !isText(value[field]))) return undefined;
  if (textLists.some((field) => field in value && !isTextList(value[field]))) return undefined;

  // The service keeps what an update leaves out, so a field that is gone is sent empty.
  const empty: Readonly<Record<string, unknown>> = {
    ...Object.fromEntries(texts.map((field) => [field, ""])),
    ...Object.fromEntries([...textLists, ...lists].map((field) => [field, []])),
    ...Object.fromEntries(flags.map((field) => [field, false])),
    quickAccessOrder: lastOrder,
  };
  const written = (field: keyof ChatAgent) =>
    value[field] ?? (agent[field] === undefined ? undefined : empty[field]);
  const changed = editable.filter((field) => !deepEqual(written(field), agent[field]));
  return Object.fromEntries(changed.map((field) => [field, written(field)]));
}

const isText = (value: unknown): value is string => typeof value === "string";
const isTextList = (value: unknown) => Array.isArray(value) && value.every(isText);
