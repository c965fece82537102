import { derive } from "#/base/cell";
import type { ChatStore } from "../data/chat-store";
import type { MessageContextValue } from "../render/message-context";
import { createPathTranslator } from "../render/mount-paths";

/** What the messages of the open conversation share. */
export function createMessageContext(
  chatStore: ChatStore,
  ways: Pick<MessageContextValue, "viewUsage" | "viewPackage" | "signIn">,
): MessageContextValue {
  const { conversationStore, chatContainerStore, structuredOutputProjectionStore: figures } = chatStore;
  const { current$, agent$ } = conversationStore.$;
  return {
    isRunning$: derive(() => chatContainerStore.processingState$.has(current$.value ?? "")),
    agent$,
    toHostPaths$: derive(() => createPathTranslator(chatStore.$.mountPoints$.value)),
    figureOf$: (outputId) => derive(() => figures.figureOf$(current$.value ?? "", outputId).value),
    retryImages: (userMessageId) => void chatStore.retryImageGeneration(userMessageId),
    ...ways,
  };
}
