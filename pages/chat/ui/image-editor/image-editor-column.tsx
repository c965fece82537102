/*
 * Ties the image editor to one conversation of the chat store and closes it as soon as the store
 * reports another conversation as the current one.
 */
import { useEffect, useMemo } from "react";
import type { ChatStore } from "../../data/chat-store";
import { editorConversation } from "./editor-conversation";
import type { EditorPictures } from "./editor-state";
import { ImageEditor } from "./image-editor";

interface ImageEditorColumnProps {
  readonly chatStore: ChatStore;
  readonly conversationId: string;
  readonly opened: EditorPictures;
  readonly onClose: () => void;
}

/** The editor for pictures of the open conversation. It goes with it. */
export default function ImageEditorColumn({
  chatStore,
  conversationId,
  opened,
  onClose,
}: ImageEditorColumnProps) {
  // Kept between renders, so the editor gets the same object until the store or the conversation
  // changes.
  const conversation = useMemo(
    () => editorConversation(chatStore, conversationId),
    [chatStore, conversationId],
  );
  const { current$ } = chatStore.conversationStore.$;
  // What subscribe returns becomes the cleanup of the effect.
  useEffect(
    () => current$.subscribe((id) => id === conversationId || onClose()),
    [current$, conversationId, onClose],
  );
  return <ImageEditor conversation={conversation} opened={opened} onClose={onClose} />;
}
