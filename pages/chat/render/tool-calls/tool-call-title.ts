import { fieldsOf, textOf } from "#/base/read-fields";
import type { ChatPartOf } from "#/pages/client/records/part";
import type { PageTranslate } from "#/texts/page-texts";
import type { ToolCallBubble } from "../bubble";
import { describeInput } from "./tool-call-detail";

/** What a tool call is called, in one line. */
interface ToolCallWords {
  /** The name of the tool, such as "Run Command". */
  readonly title: string;
  /** The title with the detail that tells most, such as "Run Command ls -la". */
  readonly name: string;
  /** What is going on, such as "Using Run Command ls -la". */
  readonly activity: string;
}

const activities = {
  running: "chat.mcp.activity.running",
  complete: "chat.mcp.activity.completed",
  error: "chat.mcp.activity.failed",
  aborted: "chat.mcp.activity.cancelled",
} as const;

export function describeToolCall(
  { call, status }: Pick<ToolCallBubble, "call" | "status">,
  t: PageTranslate,
): ToolCallWords {
  const title = toolTitle(call.toolName, t);
  const name = connectorActivity(call, t) ?? describeInput(call, title, t);
  return { title, name, activity: t(activities[status], { name: name.trim() }) };
}

/** Names of tools begin with what they belong to. */
const prefixes: ReadonlySet<string> = new Set([
  "fc",
  "fs",
  "mcp",
  "zavik",
  "todo",
  "browser",
  "github",
  "playwright",
]);

/** Tools come from the service, so that not every one has a title here. The others get one from the words of their name. */
function toolTitle(toolName: string, t: PageTranslate): string {
  const known = t.find("chat.tools", toolName);
  if (known) return known;
  const words = toolName
    .split(/[_./-]+|(?<=[a-z0-9])(?=[A-Z])/)
    .filter(Boolean)
    .map((word) => word.toLowerCase());
  if (words.length > 1 && prefixes.has(words[0]!)) words.shift();
  const titled = words.map(
    (word) => t.find("chat.toolWords", word) ?? word.charAt(0).toUpperCase() + word.slice(1),
  );
  // Chinese words stand without spaces between them.
  const isChinese = titled.every((word) => /[\u3400-\u9fff]/.test(word));
  return titled.join(isChinese ? "" : " ") || toolName;
}

const connectorStates = {
  running: "chat.connectorExecuteAction.waiting",
  success: "chat.connectorExecuteAction.completed",
  failed: "chat.connectorExecuteAction.failed",
} as const;

/** How an action stands that a connector carries out by itself; nothing for other calls. */
function connectorActivity(
  { toolName, input, metadata }: ChatPartOf<"tool-call">,
  t: PageTranslate,
): string | undefined {
  if (toolName !== "connector_execute_action") return undefined;
  const { type, status, state, actionId } = fieldsOf(metadata);
  const action = textOf(actionId)?.trim() || textOf(fieldsOf(input).actionId);
  const withAction = (text: string) => (action ? `${text} ${action}` : text);
  if (type === "connector_execute_submitted") return withAction(t("chat.connectorExecuteAction.submitted"));
  if (type !== "connector_execute_poll") return undefined;
  const key = Object.entries(connectorStates).find(([name]) => name === status)?.[1];
  const stateText = textOf(state)?.trim();
  return key && withAction(t(key)) + (stateText ? ` (${stateText})` : "");
}
