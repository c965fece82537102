/*
 * Gathers what messages need from the chat's stores into one context value. The running state and
 * the figures are derived from `current$`, so they follow a change of conversation without a new
 * context.
 */
import { derive, type Readable } from "#/base/cell";
import type { ChatStore } from "../data/chat-store";
import type { MessageContextValue } from "../render/message-context";
import { createPathTranslator } from "../render/mount-paths";

/** What the messages of a conversation share; by default of the open one. */
export function createMessageContext(
  chatStore: ChatStore,
  { viewUsage, viewPackage, signIn }: Pick<MessageContextValue, "viewUsage" | "viewPackage" | "signIn">,
  current$: Readable<string | undefined> = chatStore.conversationStore.$.current$,
): MessageContextValue {
  const { conversationStore, chatContainerStore, structuredOutputProjectionStore: figures } = chatStore;
  const { agent$ } = conversationStore.$;
  return {
    isRunning$: derive(() => chatContainerStore.processingState$.has(current$.value ?? "")),
    agent$,
    toHostPaths$: derive(() => createPathTranslator(chatStore.$.mountPoints$.value)),
    // Both cells are read inside `derive`, so a figure is looked up anew when the conversation
    // changes, and updates when its own value does.
    figureOf$: (outputId) => derive(() => figures.figureOf$(current$.value ?? "", outputId).value),
    retryImages: (userMessageId) => void chatStore.retryImageGeneration(userMessageId),
    viewUsage,
    viewPackage,
    signIn,
  };
}
