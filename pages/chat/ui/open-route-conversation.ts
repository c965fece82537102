import type { Dispose } from "#/base/lifetime";

interface RouteConversation {
  readonly routeConversationId: string | undefined;
  /** Settles once the user's conversations are known. */
  readonly dataLoaded: Promise<unknown>;
  readonly getCurrentConversationId: () => string | undefined;
  readonly openConversation: (id: string) => unknown;
}

/** Opens the conversation that the page's address names, unless the answer is called before. @public */
export function openRouteConversation(from: RouteConversation): Dispose {
  const id = from.routeConversationId;
  let isCancelled = false;
  from.dataLoaded.then(
    () => {
      if (id && !isCancelled && id !== from.getCurrentConversationId()) from.openConversation(id);
    },
    () => {}, // where the conversations are listed, one reads why there are none
  );
  return () => {
    isCancelled = true;
  };
}
