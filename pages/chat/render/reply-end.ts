import type { LivePart } from "../data/conversations/messages/chat-message";

/** How a reply, or the work of a sub-agent, has ended. What in it still says that it goes on has ended the same way. */
export interface ReplyEnd {
  readonly reason: "normal" | "aborted" | "error";
  readonly errorText?: string;
}

/** Nothing while the reply goes on. An error may come as a part of its own, as what the end says, or both. */
export function findReplyEnd(mainLevelParts: readonly LivePart[]): ReplyEnd | undefined {
  const errorText = mainLevelParts
    .map((part) => (part.kind === "error" || part.kind === "complete" ? part.errorText : undefined))
    .findLast((text) => text?.trim());
  const end = mainLevelParts.findLast((part) => part.kind === "complete" || part.kind === "error");
  if (end?.kind === "complete" && end.reason !== "error") return { reason: end.reason };
  return end && { reason: "error", errorText };
}
