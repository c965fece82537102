/*
 * Decides whether a tool call gets a bubble and what that bubble says. The card and the result
 * come from factsOf, while shownState settles the status and the error by weighing the call's own
 * state against that of its reply.
 */
import { fieldsOf, textOf } from "#/base/read-fields";
import type { ChatPartOf } from "#/pages/client/records/part";
import { shouldShowImageToolCallAsRunning } from "../../data/conversations/messages/image-failure";
import type { PackageBubble, ToolCallBubble } from "../bubble";
import type { ReplyState } from "../part-bubbles";
import type { BubbleFrame } from "../shared-bubbles";
import { factsOf } from "./tool-call-facts";

/** Nothing for a call that has done its work and left nothing to look at. */
export function toolCallBubble(
  call: ChatPartOf<"tool-call">,
  frame: BubbleFrame,
  reply: ReplyState,
): ToolCallBubble | PackageBubble | undefined {
  const { card, hasResult } = factsOf(call);
  const { status, errorText } = shownState(call, reply);
  const isOver = status === "complete" || status === "aborted";
  // A finished call without an error or a result is dropped, while one that is still running or
  // has an error stays.
  if (isOver && errorText === undefined && !hasResult) return undefined;
  if (card === "package") {
    const packageName = textOf(fieldsOf(call.input).packageName) ?? "";
    // Keeps the progress between 0 and 100, so 130 becomes 100 and -5 becomes 0. An unknown
    // progress stays undefined and isn't taken for 0.
    const progress = call.progress === undefined ? undefined : Math.min(100, Math.max(0, call.progress));
    // One that has an error to tell isn't complete, whatever it says.
    return { ...frame, kind: card, packageName, status: status === "complete" ? "error" : status, progress };
  }
  return { ...frame, kind: card, call, status, errorText, userMessageId: reply.userMessageId };
}

function shownState(
  call: ChatPartOf<"tool-call">,
  { isAnswered, end }: ReplyState,
): Pick<ToolCallBubble, "status" | "errorText"> {
  const { errorText, image } = factsOf(call);
  const turn = { isConversationRunning: isAnswered, isMessageComplete: end !== undefined };
  // Comes before the call's own status, so an image call can be shown as running although it has
  // ended, and its error is then held back.
  if (shouldShowImageToolCallAsRunning(image, errorText, turn)) return { status: "running" };
  if (call.status !== "running") return { status: call.status, errorText };
  // An error text outweighs a status of "running", even while the reply goes on.
  if (errorText !== undefined) return { status: "error", errorText };
  if (!end) return { status: "running" };
  // Nobody will tell any more how the call went.
  return end.reason === "aborted" ? { status: "aborted" } : { status: "error", errorText: end.errorText };
}
