/*
 * Turns a reply into the list of bubbles that the chat shows. The parts are analysed and built
 * into a tree, whose nodes become bubbles, with groups calling back into the same conversion for
 * their children. A context travels down with the key prefix and with how the reply has ended, so
 * that nothing inside an ended reply still looks busy. Loading and error bubbles are added where
 * no part speaks for itself.
 */
import type { Readable } from "#/base/cell";
import type { TodoItem, TodoStatus } from "#/pages/client/records/part";
import type { AssistantMessage } from "../data/conversations/messages/chat-message";
import {
  analyzeMessageParts,
  type DeepResearchGroup,
  type MessagePartsAnalysis,
} from "../data/conversations/messages/part-groups";
import type { Bubble, GroupBubble } from "./bubble";
import { imagesOf } from "./images/later-images";
import type { MessagePlace } from "./message-place";
import { isEmpty, partBubbles, type ReplyState } from "./part-bubbles";
import { buildRenderTree, type GroupNode, type RenderNode } from "./render-tree";
import { findReplyEnd, type ReplyEnd } from "./reply-end";
import { type BubbleFrame, loadingBubble } from "./shared-bubbles";

interface Context extends ReplyState {
  /** Begins the keys. */
  readonly id: string;
  readonly hasAvatar: boolean;
  /** What is open in the reply is being worked on right now. */
  readonly isGrowing: boolean;
}

/** What the assistant has answered. */
export function replyBubbles(
  message: AssistantMessage,
  place: MessagePlace,
  todoList$: Readable<readonly TodoItem[]>,
): readonly Bubble[] {
  const { id, userMessageId, parts$ } = message;
  const { followsReply, isLast, isNewestTurn, isAnswered, laterReplies } = place;
  const reply = analyzeMessageParts(parts$.value, {
    conversationTodoList: isNewestTurn ? todoList$.value : undefined,
  });
  const told = findReplyEnd(reply.mainLevelParts);
  // A reply that was left without an end will not get one.
  const end = told ?? (isLast || isAnswered ? undefined : { reason: "error" });
  // A last reply with neither an end nor `isAnswered` is not growing, yet not ended either: its
  // open groups stay in progress, but no loading bubble is added.
  const isGrowing = isLast && isAnswered && !end;
  const context = { id, userMessageId, hasAvatar: !followsReply, isAnswered, isGrowing, end };
  const bubbles = toBubbles(buildRenderTree(reply, imagesOf(laterReplies)), context);
  if (isGrowing && !reply.isWaitingUserInput) bubbles.push(loadingBubble(id));
  // An end may tell of an error that no part has told of.
  if (told?.errorText && !reply.mainLevelParts.some(({ kind }) => kind === "error")) {
    const { errorText } = told;
    bubbles.push({ kind: "error", key: `${id}-error`, role: "assistant", hasAvatar: false, errorText });
  }
  return bubbles;
}

function toBubbles(nodes: readonly RenderNode[], context: Context): Bubble[] {
  return nodes.flatMap((node): Bubble | readonly Bubble[] => {
    // Keys nest: node 2 of reply "r" gets "r-2", and the first child in it "r-2-0". They rest on
    // the place among the parts, so a hidden part doesn't shift the keys after it.
    const frame: BubbleFrame = {
      key: `${context.id}-${node.index}`,
      role: "assistant",
      hasAvatar: context.hasAvatar && node.index === 0,
    };
    switch (node.kind) {
      case "part":
        return partBubbles(node.part, frame, context);
      case "image-results":
        return { ...frame, hasAvatar: false, kind: "image-gallery", images: node.images };
      case "deep-research": {
        const { group } = node;
        // The group may have no end of its own when the reply was cut off, so the reply's end
        // decides.
        const status = settle(researchStatus(group), context.end);
        return { ...frame, kind: "deep-research", title: group.description?.trim(), status, group };
      }
      case "planning":
      case "sub-task":
      case "todo":
        return groupBubble(node, frame, context);
    }
  });
}

function groupBubble(node: GroupNode, frame: BubbleFrame, context: Context): GroupBubble {
  const { title, status: told } = describeGroup(node);
  const status = settle(told, context.end);
  // The end from outside goes first. Without one, a finished sub-task still closes what is open in
  // it while the reply goes on.
  const end = context.end ?? endOfGroup(node);
  // Children take `end` from here, so groups at any depth settle with it.
  const children = toBubbles(node.children, { ...context, id: frame.key, hasAvatar: false, end });
  // A group that has settled gets no loading bubble, even in a reply that still grows.
  if (context.isGrowing && status === "in-progress" && isQuiet(node.content)) {
    children.push(loadingBubble(frame.key));
  }
  return { ...frame, kind: node.kind, title, status, children };
}

function describeGroup(node: GroupNode): Pick<GroupBubble, "title" | "status"> {
  switch (node.kind) {
    case "planning": {
      // The reason is of unknown type, so anything but a non-empty string gives way to a fixed
      // title.
      const title = typeof node.reason === "string" && node.reason ? node.reason : "Planning";
      return { title, status: node.isComplete ? "completed" : "in-progress" };
    }
    case "sub-task":
      return { title: node.part.description, status: node.completePart ? "completed" : "in-progress" };
    case "todo": {
      // Without a record the item counts as in progress and goes by its key. Empty titles are
      // passed over as well.
      const { activeTitle, title, status = "in-progress" } = node.todoRecord ?? {};
      return { title: activeTitle || title || node.todoKey, status };
    }
  }
}

/** What a sub-agent has left open has ended with its task. */
function endOfGroup(node: GroupNode): ReplyEnd | undefined {
  if (node.kind !== "sub-task" || !node.completePart) return undefined;
  // Open work in an aborted sub-task becomes "error" in `settle`, otherwise "completed".
  return { reason: node.completePart.reason === "aborted" ? "aborted" : "normal" };
}

function researchStatus({ toolCallPart, completePart }: DeepResearchGroup): TodoStatus {
  // Looked at first, so a failed tool call outweighs whatever the completing part says.
  if (toolCallPart?.status === "error" || toolCallPart?.status === "aborted") return "error";
  if (!completePart) return "in-progress";
  return completePart.reason === "normal" ? "completed" : "error";
}

/** Nothing is in progress any more once its reply has ended. */
function settle(status: TodoStatus, end: ReplyEnd | undefined): TodoStatus {
  // A status that is already final stays: a completed item remains completed in an aborted reply.
  if (status !== "in-progress" || !end) return status;
  return end.reason === "normal" ? "completed" : "error";
}

/** Nothing in the group shows by itself that it goes on. */
function isQuiet({ lastPart, isMessageComplete, isWaitingUserInput }: MessagePartsAnalysis): boolean {
  if (isMessageComplete || isWaitingUserInput) return false;
  const isText = lastPart?.kind === "text" || lastPart?.kind === "thinking";
  // Text that is still being written shows progress by itself. A finished or empty one doesn't,
  // nor does a group without parts.
  return !isText || !!lastPart.done || isEmpty(lastPart);
}
