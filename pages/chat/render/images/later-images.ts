/*
 * Judges from the parts of replies whether they have tried to make images or have brought some.
 * imagesOf keeps one derived outcome for each reply and folds them into a single answer, while
 * outcomeOf and deliversImage look at the parts themselves.
 */
import { derive, type Readable } from "#/base/cell";
import { isImageAttachment } from "#/pages/client/media-kind";
import type { AssistantMessage, LivePart } from "../../data/conversations/messages/chat-message";
import { factsOf } from "../tool-calls/tool-call-facts";

/** What later replies to a question have done for its images. */
export type LaterImages = "attempted" | "delivered";

/**
 * Held weakly by the cell of the parts, so this map alone doesn't keep the parts of a reply alive.
 */
const outcomes = new WeakMap<AssistantMessage["parts$"], Readable<LaterImages | undefined>>();

/** What replies have done for the images of their question. Tells its reader only when that changes. */
export function imagesOf(replies: readonly AssistantMessage[]): LaterImages | undefined {
  const found = replies.map(({ parts$ }) => {
    let outcome$ = outcomes.get(parts$);
    if (!outcome$) outcomes.set(parts$, (outcome$ = derive(() => outcomeOf(parts$.value))));
    return outcome$.value;
  });
  // A delivery wins wherever it stands: "attempted", undefined, "delivered" gives "delivered".
  // Without replies the answer is undefined.
  return found.includes("delivered") ? "delivered" : found.find(Boolean);
}

function outcomeOf(parts: readonly LivePart[]): LaterImages | undefined {
  if (parts.some(deliversImage)) return "delivered";
  return parts.some((part) => part.kind === "tool-call" && factsOf(part).isImageAttempt)
    ? "attempted"
    : undefined;
}

export function deliversImage(part: LivePart): boolean {
  if (part.kind === "attachment")
    return [part.content].flat().some((file) => file.display === "inline" || isImageAttachment(file));
  // A preview without entries shows nothing and so doesn't count.
  if (part.kind === "preview") return Object.keys(part.previews).length > 0;
  if (part.kind !== "tool-call") return false;
  const { image, imageState } = factsOf(part);
  return (image !== undefined && image.images.length > 0) || imageState === "delivered";
}
