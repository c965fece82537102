import { isImageAttachment } from "#/pages/client/media-kind";
import type { AttachmentRef } from "#/pages/client/records/part";
import type { AttachedImagesBubble, AttachmentBubble, Bubble, LoadingBubble } from "./bubble";

// What both sides of a conversation show alike.

/** What every bubble has, whatever it shows. */
export type BubbleFrame = Pick<Bubble, "key" | "role" | "hasAvatar">;

/** Images that came in one list make one strip. Any other file stands by itself. */
export function attachmentBubbles(
  content: AttachmentRef | readonly AttachmentRef[],
  frame: BubbleFrame,
): readonly (AttachedImagesBubble | AttachmentBubble)[] {
  const files = [content].flat();
  if (Array.isArray(content) && files.every(isImageAttachment)) {
    return [{ ...frame, kind: "attached-images", images: files }];
  }
  return files.map((attachment, position) => ({
    ...frame,
    key: `${frame.key}-${position}`,
    hasAvatar: false,
    kind: "attachment",
    attachment,
  }));
}

export function loadingBubble(id: string): LoadingBubble {
  return { kind: "loading", key: `${id}-loading`, role: "assistant", hasAvatar: false };
}
