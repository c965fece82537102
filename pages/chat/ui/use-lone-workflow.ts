/*
 * Looks up the workflow of an open conversation that has loaded without messages, and hands its
 * project to open. The lookup starts when the conversation turns out to be silent, not when the
 * address's query changes.
 */
import { useEffect, useEffectEvent, useMemo } from "react";
import { useParams, useSearchParams } from "react-router";
import { derive } from "#/base/cell";
import { useValue } from "#/pages/kit/use-value";
import { useWebStore } from "#/pages/session/web-store-provider";
import type { ChatStore } from "../data/chat-store";
import { workflowOfConversation } from "../data/workflows/workflow-of-conversation";

/** Where people have talked about a workflow alone, that opens with all that was said. Whoever closes it finds it closed. */
export function useLoneWorkflow(
  { isAuthenticated, conversationStore }: ChatStore,
  open: (projectId: string) => void,
): void {
  const webStore = useWebStore();
  const { conversationId: id } = useParams();
  const [query] = useSearchParams();
  // A conversation that the store doesn't have isn't silent, since undefined is not 0; nor is one
  // still loading or unavailable.
  const isSilent = useValue(
    useMemo(() => {
      const { conversations, current$, conversationLoading$, conversationUnavailable$ } = conversationStore.$;
      return derive(
        () =>
          id !== undefined &&
          current$.value === id &&
          !conversationLoading$.value &&
          !conversationUnavailable$.value &&
          conversations.get(id)?.messages.value.length === 0,
      );
    }, [conversationStore, id]),
  );
  // An effect event reads the latest query without being a dependency. Otherwise closing the
  // workflow would run the effect again and reopen it.
  const isOpen = useEffectEvent(() => query.has("workflow"));
  const show = useEffectEvent(open);
  useEffect(() => {
    if (!isAuthenticated || !isSilent || id === undefined || isOpen()) return undefined;
    // Turned off by the cleanup, so a late answer doesn't open the workflow of a conversation that
    // one has left.
    let isWanted = true;
    workflowOfConversation(webStore, id).then(
      (project) => isWanted && project && !isOpen() && show(project.id),
      (error: unknown) => console.warn("[chat] nobody knows whether the conversation has a workflow", error),
    );
    return () => {
      isWanted = false;
    };
  }, [webStore, id, isAuthenticated, isSilent]);
}
