/*
 * Connects the picture actions of a conversation to the chat: quoting puts the picture into the
 * sender, dragging carries it as a reference, and editing opens the image editor beside the
 * conversation.
 */
import type { Picture } from "#/pages/preview/pictures/picture";
import type { PictureOffers } from "#/pages/preview/pictures/picture-offers";
import type { ChatStore } from "../data/chat-store";
import type { ChatEditor } from "./chat-editor";
import { setImageReferenceDrag } from "./sender/image-reference-drag";

/** Pictures of a conversation can be taken over into the next message, and changed. */
export function chatPictureOffers(
  { conversationStore }: ChatStore,
  openEditor: (editor: ChatEditor) => void,
): Required<PictureOffers> {
  return {
    quote: (image) => conversationStore.prefillSender({ attachments: [image] }),
    drag: (data, image) => setImageReferenceDrag(data, [image]),
    edit(pictures: readonly Picture[], index: number) {
      // Read at the moment of the click, without subscribing. With no open conversation, nothing
      // happens.
      const conversationId = conversationStore.$.current$.peek();
      if (conversationId) openEditor({ kind: "image", conversationId, opened: { pictures, index } });
    },
  };
}
