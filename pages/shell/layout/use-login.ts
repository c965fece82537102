import { useCallback, useEffect, useState } from "react";
import { useLocation } from "react-router";
import { isChatRoutePath, sameOriginUrl } from "#/pages/client/routes";

export interface Login {
  readonly isLoading: boolean;
  /** Starts a sign-in that comes back to `target`, or else to the current page. */
  readonly start: (target?: string) => void;
}

/** Signs guests in: when they ask for it, when the address does, and when it is that of a conversation. */
export function useLogin(startLogin: (target?: string) => Promise<void>, isLoggedIn: boolean): Login {
  const [isLoading, setIsLoading] = useState(false);
  const signIn = useCallback(
    (target: string | null | undefined) =>
      startLogin(sameOriginUrl(target)).catch((error: unknown) => {
        console.error("[KeshChatLayout] Failed to start login:", error);
      }),
    [startLogin],
  );
  const start = useCallback(
    (target?: string) => {
      setIsLoading(true);
      void signIn(target).finally(() => setIsLoading(false));
    },
    [signIn],
  );

  const { pathname, search } = useLocation();
  useEffect(() => {
    const query = new URLSearchParams(search);
    const isAsked = query.get("login") === "1" || isChatRoutePath(pathname);
    if (isAsked && !isLoggedIn) void signIn(query.get("redirect"));
  }, [isLoggedIn, pathname, search, signIn]);

  return { isLoading, start };
}
