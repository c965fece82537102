import { groupBy } from "#/base/group-by";
import { isRecord } from "#/base/is-record";
import { tryParseJson } from "#/base/json";
import { fieldsOf } from "#/base/read-fields";
import type { ChatPartOf, TodoItem } from "#/pages/client/records/part";
import { isFinished } from "../../transport/plain-message";
import type { LivePart } from "./chat-message";
import { getTodoItems } from "./todo-list";

type Parts = readonly LivePart[];

/** The parts of a reply, in the groups in which they are shown. Every index refers to `parts`. */
export interface MessagePartsAnalysis extends CompletionState {
  /** The reply's parts, and a start part for every sub-task and research run that came without one. */
  readonly parts: Parts;
  /** Those that belong to no sub-agent. */
  readonly mainLevelParts: Parts;
  /** By the sub-agent's id. */
  readonly subTasks: ReadonlyMap<string, Parts>;
  readonly todoRecordByKey: ReadonlyMap<string, TodoItem>;
  readonly planningGroups: readonly PlanningGroup[];
  readonly deepResearchGroups: readonly DeepResearchGroup[];
}

interface CompletionState {
  readonly lastPart: LivePart | undefined;
  readonly isMessageComplete: boolean;
  readonly isWaitingUserInput: boolean;
}

/** What was done between entering the planning mode and leaving it. */
export interface PlanningGroup {
  readonly startIndex: number;
  /** Absent while the planning goes on. */
  readonly endIndex?: number;
  readonly reason: unknown;
}

/** One run of the research tool, from its start part on. */
export interface DeepResearchGroup {
  readonly startIndex: number;
  /** Absent while the research goes on. */
  readonly endIndex?: number;
  readonly researchId: string;
  readonly description?: string;
  readonly parts: readonly ChatPartOf<"deep-research-part">[];
  readonly partIndices: readonly number[];
  readonly completePart?: ChatPartOf<"deep-research-complete">;
  /** The tool call that ordered the research, wherever it stands. */
  readonly toolCallIndex?: number;
  readonly toolCallPart?: ChatPartOf<"tool-call">;
  readonly delivery?: DeepResearchDelivery;
}

/** The report that a research run has left. */
export interface DeepResearchDelivery {
  readonly researchId: string;
  readonly report: { readonly url: string; readonly resourceId: string };
  readonly summary: string;
  readonly access?: { readonly note?: string };
}

interface AnalysisOptions {
  /** The conversation's own todo list, which is newer than that of the parts. */
  readonly conversationTodoList?: readonly TodoItem[];
  /** "all" takes the completion state from the parts of sub-agents too. */
  readonly statusScope?: "all";
}

/** Sorts the parts of a reply for its views. */
export function analyzeMessageParts(
  received: Parts,
  { conversationTodoList = [], statusScope }: AnalysisOptions = {},
): MessagePartsAnalysis {
  const parts = insertDeepResearchStartParts(insertSubTaskStartParts(received));
  const mainLevelParts = parts.filter((part) => !part.agentId);
  const todoItems = [...parts.flatMap((part) => getTodoItems(part) ?? []), ...conversationTodoList];
  return {
    parts,
    mainLevelParts,
    subTasks: groupBy(parts, (part) => part.agentId),
    todoRecordByKey: new Map(todoItems.map((item) => [item.todoKey, item])),
    planningGroups: groupPlanningParts(parts),
    deepResearchGroups: groupDeepResearchParts(parts),
    ...getCompletionState(statusScope === "all" ? parts : mainLevelParts),
  };
}

/** A finished reply stays complete when a late image comes after its end. */
function getCompletionState(parts: Parts): CompletionState {
  const lastPart = parts.at(-1);
  const hasEnded = ["complete", "error", "sub-task-complete"].includes(lastPart?.kind ?? "");
  return {
    lastPart,
    isMessageComplete: hasEnded || isFinished(parts),
    isWaitingUserInput: lastPart?.kind === "request" && !lastPart.done,
  };
}

/** Puts a start before the first part of each sub-agent that has none. */
function insertSubTaskStartParts(parts: Parts): Parts {
  return insertStartParts(
    parts,
    (part) => (part.kind === "sub-task-start" ? part.id : undefined),
    (part) => part.agentId,
    (id) => ({ kind: "sub-task-start", id }),
  );
}

/** Puts a start before the first part of each research run that has none. */
function insertDeepResearchStartParts(parts: Parts): Parts {
  return insertStartParts(
    parts,
    (part) => (part.kind === "deep-research-start" ? part.researchId : undefined),
    (part) =>
      part.kind === "deep-research-part" || part.kind === "deep-research-complete"
        ? part.researchId
        : undefined,
    (id) => ({ kind: "deep-research-start", id, researchId: id }),
  );
}

function insertStartParts(
  parts: Parts,
  startedBy: (part: LivePart) => string | undefined,
  memberOf: (part: LivePart) => string | undefined,
  makeStart: (id: string) => LivePart,
): Parts {
  const started = new Set(parts.map(startedBy));
  const inserted = parts.flatMap((part) => {
    const id = memberOf(part);
    if (!id || started.has(id)) return part;
    started.add(id);
    return [makeStart(id), part];
  });
  return inserted.length === parts.length ? parts : inserted;
}

function groupPlanningParts(parts: Parts): PlanningGroup[] {
  const groups: PlanningGroup[] = [];
  let begun: PlanningGroup | undefined;
  parts.forEach((part, index) => {
    if (begun) {
      if (!isCallOf(part, "exit_planning_mode")) return;
      groups.push({ ...begun, endIndex: index });
      begun = undefined;
    } else if (isCallOf(part, "enter_planning_mode")) {
      begun = { startIndex: index, endIndex: undefined, reason: fieldsOf(part.input)["reason"] };
    }
  });
  return begun ? [...groups, begun] : groups;
}

function groupDeepResearchParts(parts: Parts): DeepResearchGroup[] {
  const groups: DeepResearchGroup[] = [];
  /** Several may go on at once, but a start within its own run begins nothing. */
  const running = new Map<string, RunningResearch>();
  let orders: ReadonlyMap<string, ResearchOrder> | undefined;
  parts.forEach((part, index) => {
    if (part.kind === "deep-research-start") {
      const { researchId, description } = part;
      if (running.has(researchId)) return;
      const order = (orders ??= researchOrders(parts)).get(researchId);
      const steps = { parts: [], partIndices: [] };
      const group: RunningResearch = { startIndex: index, researchId, description, ...steps, ...order };
      running.set(researchId, group);
      groups.push(group);
    } else if (part.kind === "deep-research-part") {
      const group = running.get(part.researchId);
      group?.parts.push(part);
      group?.partIndices.push(index);
    } else if (part.kind === "deep-research-complete") {
      const group = running.get(part.researchId);
      if (group) Object.assign(group, { endIndex: index, completePart: part });
      running.delete(part.researchId);
    }
  });
  return groups;
}

/** A run whose steps are still being gathered. */
interface RunningResearch extends DeepResearchGroup {
  readonly parts: ChatPartOf<"deep-research-part">[];
  readonly partIndices: number[];
}

type ResearchOrder = Pick<DeepResearchGroup, "toolCallIndex" | "toolCallPart" | "delivery">;

/** The last call of the research tool that belongs to each run, and what it has delivered. */
function researchOrders(parts: Parts): ReadonlyMap<string, ResearchOrder> {
  const orders = new Map<string, ResearchOrder>();
  parts.forEach((part, toolCallIndex) => {
    if (!isCallOf(part, "deep_research")) return;
    const delivery = parseDeepResearchDelivery(part.output);
    const order = { toolCallIndex, toolCallPart: part, delivery };
    for (const id of [part.id, delivery?.researchId]) if (id !== undefined) orders.set(id, order);
  });
  return orders;
}

/** Reads the output of the research tool: a record, or its JSON text. */
function parseDeepResearchDelivery(output: unknown): DeepResearchDelivery | undefined {
  const value = typeof output === "string" ? tryParseJson(output) : output;
  if (!isRecord(value) || !isRecord(value["report"])) return undefined;
  const { researchId, summary, access } = value;
  const { url, resourceId } = value["report"];
  if (typeof researchId !== "string" || typeof url !== "string" || typeof resourceId !== "string") {
    return undefined;
  }
  return {
    researchId,
    report: { url, resourceId },
    summary: typeof summary === "string" ? summary : "",
    ...(isRecord(access) && {
      access: typeof access["note"] === "string" ? { note: access["note"] } : {},
    }),
  };
}

function isCallOf(part: LivePart, toolName: string): part is ChatPartOf<"tool-call"> {
  return part.kind === "tool-call" && part.toolName === toolName;
}
