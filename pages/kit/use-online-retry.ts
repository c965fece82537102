import { useEffect, useEffectEvent } from "react";

/** Tries again what has failed, as soon as there is a network. */
export function useOnlineRetry(hasFailed: boolean, retry: () => void): void {
  const retryNow = useEffectEvent(retry);
  useEffect(() => {
    if (!hasFailed) return undefined;
    const listen = () => retryNow();
    addEventListener("online", listen);
    return () => removeEventListener("online", listen);
  }, [hasFailed]);
}
