import { groupBy } from "#/base/group-by";
import { tryParseJson } from "#/base/json";
import { type ChatPartOf, readToldTodoItem, type ToldTodoItem } from "#/pages/client/records/part";
import type { LivePart } from "../data/conversations/messages/chat-message";
import type { GeneratedImage } from "../data/conversations/messages/generated-images";
import {
  analyzeMessageParts,
  type DeepResearchGroup,
  type MessagePartsAnalysis,
  type PlanningGroup,
} from "../data/conversations/messages/part-groups";
import type { LaterImages } from "./images/later-images";
import { mergeImageResults } from "./images/merge-image-results";
import { findSupersededParts } from "./images/superseded-images";

/** A part of a reply that is shown by itself, or several that are shown as one. */
export type RenderNode = PartNode | ImageResultsNode | DeepResearchNode | GroupNode;

interface AnyNode {
  /** Where it stands among the parts that the tree, or the group around it, was made of. */
  readonly index: number;
}

interface PartNode extends AnyNode {
  readonly kind: "part";
  readonly part: LivePart;
}

/** Finished images of neighbouring tool calls. */
interface ImageResultsNode extends AnyNode {
  readonly kind: "image-results";
  readonly images: readonly GeneratedImage[];
}

interface DeepResearchNode extends AnyNode {
  readonly kind: "deep-research";
  readonly group: DeepResearchGroup;
}

/** Work that is shown together. */
export type GroupNode = PlanningNode | SubTaskNode | TodoNode;

interface AnyGroupNode extends AnyNode {
  readonly children: readonly RenderNode[];
  readonly content: MessagePartsAnalysis;
}

interface PlanningNode extends AnyGroupNode {
  readonly kind: "planning";
  readonly reason: unknown;
  readonly isComplete: boolean;
}

/** What one sub-agent does. */
interface SubTaskNode extends AnyGroupNode {
  readonly kind: "sub-task";
  readonly part: ChatPartOf<"sub-task-start">;
  /** Absent while the sub-agent works. */
  readonly completePart?: ChatPartOf<"sub-task-complete">;
}

/** What is done for one item of the todo list. */
interface TodoNode extends AnyGroupNode {
  readonly kind: "todo";
  readonly todoKey: string;
  readonly todoRecord: ToldTodoItem | undefined;
}

/** Puts the parts of a reply that belong together into groups, and leaves out what is not to be seen. */
export function buildRenderTree(
  reply: MessagePartsAnalysis,
  laterImages?: LaterImages,
): readonly RenderNode[] {
  return nodesOf(reply, { kind: "reply", reply, depth: 0, shownTasks: new Set() }, laterImages);
}

/** Whose parts are being looked at: the reply's, or those of one group in it. */
interface Scope {
  readonly kind: "reply" | GroupNode["kind"];
  readonly reply: MessagePartsAnalysis;
  /** The sub-agent that does this work; absent where it is the agent itself. */
  readonly agentId?: string;
  /** How many sub-tasks it stands in. */
  readonly depth: number;
  /** Sub-agents that have their place: a start may come again, and in what other sub-agents do, too. */
  readonly shownTasks: Set<string>;
  /** Todo items with a group of their own outside. */
  readonly todosOutside?: ReadonlySet<string>;
}

function nodesOf(
  content: MessagePartsAnalysis,
  scope: Scope,
  laterImages?: LaterImages,
): readonly RenderNode[] {
  const { parts } = content;
  const { phases, researches, bound, isPlanned } = findGroups(content, scope);
  const isSuperseded = findSupersededParts(parts, laterImages);
  const isAway = (part: LivePart, index: number) =>
    bound.has(index) || isPlanned(index) || isSuperseded(index) || isShownElsewhere(part, scope);

  const begunTodos = new Set<string>();
  const partsByTodo = groupBy(
    parts.filter((_, index) => !bound.has(index)),
    (part) => part.activeTodoKey,
  );
  let toldTodos: ReadonlyMap<string, ToldTodoItem> | undefined;
  const nodes = parts.flatMap((part, index): RenderNode | [] => {
    if (isAway(part, index)) return [];
    if (part.kind === "sub-task-start") {
      if (scope.shownTasks.has(part.id)) return [];
      scope.shownTasks.add(part.id);
      return subTaskNode(part, index, scope);
    }
    const { activeTodoKey: todoKey } = part;
    if (!todoKey || scope.kind === "todo") return { kind: "part", index, part };
    if (begunTodos.has(todoKey)) return [];
    begunTodos.add(todoKey);
    const todoRecord =
      scope.reply.todoRecordByKey.get(todoKey) ?? (toldTodos ??= todosInOutputs(parts)).get(todoKey);
    const done = partsByTodo.get(todoKey)!;
    return { kind: "todo", index, todoKey, todoRecord, ...groupOf(done, { ...scope, kind: "todo" }) };
  });
  for (const group of researches) nodes.push({ kind: "deep-research", index: group.startIndex, group });
  for (const { startIndex: index, endIndex, reason } of phases) {
    const planned = parts.slice(index + 1, endIndex).filter((_, place) => !bound.has(index + 1 + place));
    const inside = groupOf(planned, { ...scope, kind: "planning", todosOutside: begunTodos });
    nodes.push({ kind: "planning", index, reason, isComplete: endIndex !== undefined, ...inside });
  }
  return mergeImageResults(nodes.sort((a, b) => a.index - b.index));
}

/** The planning phases and research runs among some parts, and the parts that stay with them whatever else they belong to. */
function findGroups({ parts, planningGroups, deepResearchGroups }: MessagePartsAnalysis, scope: Scope) {
  const isOwn = ({ startIndex }: PlanningGroup | DeepResearchGroup) =>
    !isShownElsewhere(parts[startIndex]!, scope);
  // Phases hold no phases.
  const phases = scope.kind === "planning" ? [] : planningGroups.filter(isOwn);
  const planned = new Set<number>();
  for (const { startIndex, endIndex = parts.length } of phases) {
    for (let index = startIndex + 1; index < endIndex; index++) planned.add(index);
  }
  const isPlanned = (index: number) => planned.has(index);
  const researches = deepResearchGroups.filter((group) => isOwn(group) && !isPlanned(group.startIndex));
  const bound = new Set([
    ...phases.flatMap(({ startIndex, endIndex }) => [startIndex, endIndex]),
    ...researches.flatMap(({ startIndex, partIndices, endIndex, toolCallIndex }) => [
      startIndex,
      ...partIndices,
      endIndex,
      toolCallIndex,
    ]),
  ]);
  return { phases, researches, bound, isPlanned };
}

/** Nobody follows helpers of helpers any deeper: of these one sees how they stand, not what they do. */
const deepestTask = 10;

function subTaskNode(
  part: ChatPartOf<"sub-task-start">,
  index: number,
  { reply, depth, shownTasks }: Scope,
): SubTaskNode {
  const parts = reply.subTasks.get(part.id) ?? [];
  const completePart = parts.find((each) => each.kind === "sub-task-complete");
  const shown = depth < deepestTask ? parts : [];
  const inside = groupOf(shown, {
    kind: "sub-task",
    reply,
    agentId: part.id,
    depth: depth + 1,
    shownTasks,
  });
  return { kind: "sub-task", index, part, completePart, ...inside };
}

function groupOf(parts: readonly LivePart[], scope: Scope): Pick<GroupNode, "children" | "content"> {
  const content = analyzeMessageParts(
    parts.filter((part) => !isShownElsewhere(part, scope)),
    { statusScope: "all" },
  );
  return { content, children: nodesOf(content, scope) };
}

/**
 * Everything is shown once: what a sub-agent does in its sub-task, a sub-task beside the todo item that it is done for,
 * and what a planning phase does for a todo item with that item, if it has a group outside.
 */
function isShownElsewhere(part: LivePart, { kind, agentId, todosOutside }: Scope): boolean {
  if ((part.agentId || undefined) !== agentId) return true;
  if (part.kind === "sub-task-start") return kind === "todo" || part.id === agentId;
  return !!part.activeTodoKey && !!todosOutside?.has(part.activeTodoKey);
}

/** Some tools tell of a todo item in their output. The first to do so counts. */
function todosInOutputs(parts: readonly LivePart[]): ReadonlyMap<string, ToldTodoItem> {
  const todos = new Map<string, ToldTodoItem>();
  for (const part of parts) {
    if (part.kind !== "tool-call" || part.toolName !== "todo") continue;
    const told = readToldTodoItem(typeof part.output === "string" ? tryParseJson(part.output) : part.output);
    if (told && !todos.has(told.todoKey)) todos.set(told.todoKey, told);
  }
  return todos;
}
