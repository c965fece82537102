/*
 * Turns the parts of one user message into bubbles, in the order of the parts. Inline images wait
 * in a list until a text that isn't empty takes them along; other attachments get bubbles at once.
 * Images still waiting at the end become attachments, and a loading bubble may close the row.
 */
import type { AttachmentRef } from "#/pages/client/records/part";
import type { UserMessage } from "../data/conversations/messages/chat-message";
import type { Bubble } from "./bubble";
import type { MessagePlace } from "./message-place";
import { attachmentBubbles, type BubbleFrame, loadingBubble } from "./shared-bubbles";

/** What the user has sent. An image that stands within the text is shown with the text that follows it. */
export function userBubbles({ id, parts$ }: UserMessage, place: MessagePlace): readonly Bubble[] {
  const frameAt = (index: number): BubbleFrame => ({ key: `${id}-${index}`, role: "user", hasAvatar: false });
  const parts = parts$.value;
  const bubbles: Bubble[] = [];
  let images: AttachmentRef[] = [];
  for (const [index, part] of parts.entries()) {
    if (part.kind === "text" && part.text$.peek()) {
      bubbles.push({ ...frameAt(index), kind: "user-text", text: part.text$.peek(), images });
      // A new array is needed here: the bubble just pushed holds the old one, and emptying that
      // would take its images away.
      images = [];
    } else if (part.kind === "attachment") {
      if (!Array.isArray(part.content) && part.content.display === "inline") images.push(part.content);
      else bubbles.push(...attachmentBubbles(part.content, frameAt(index)));
    }
  }
  // These count on from the last part, so that their keys stay apart: after three parts, two
  // leftover images get the indexes 3 and 4.
  for (const [position, image] of images.entries()) {
    bubbles.push(...attachmentBubbles(image, frameAt(parts.length + position)));
  }
  if (place.isLast && place.isAnswered) bubbles.push(loadingBubble(id));
  return bubbles;
}
