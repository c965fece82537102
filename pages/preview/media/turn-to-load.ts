import { type RefObject, useEffect, useState } from "react";
import type { SilenceLimit } from "#/base/silence-limit";
import { askInTurn } from "#/pages/client/ask-in-turn";

/** Tells whether a film or a sound may load before anybody plays it. One whose server is silent waits for that. */
export function useTurnToLoad(
  element: RefObject<HTMLMediaElement | null>,
  source: string | undefined,
): boolean {
  const [isItsTurn, setTurn] = useState(false);
  useEffect(() => {
    const player = element.current!;
    const gone = new AbortController();
    const load = async (limit?: SilenceLimit) => {
      if (gone.signal.aborted) return;
      setTurn(true);
      await firstAnswer(player, AbortSignal.any([gone.signal, ...(limit ? [limit.signal] : [])]));
      if (gone.signal.aborted || player.readyState > 0 || player.error || !player.paused) return;
      setTurn(false);
      player.preload = "none";
      player.load();
    };
    if (source) void askInTurn(source, load);
    return () => {
      gone.abort();
      // Browsers go on loading for an element that is gone. It may only be on its way to another place.
      setTimeout(() => {
        if (player.isConnected) return;
        player.removeAttribute("src");
        player.load();
      });
    };
  }, [element, source]);
  return isItsTurn;
}

function firstAnswer(player: HTMLMediaElement, isOver: AbortSignal): Promise<void> {
  return new Promise((resolve) => {
    const end = () => resolve();
    isOver.addEventListener("abort", end);
    for (const news of ["loadedmetadata", "error"]) player.addEventListener(news, end, { signal: isOver });
  });
}
