import type { Dispose } from "#/base/lifetime";
import { noop } from "#/base/noop";
import type { SaveQueue } from "#/base/save-queue";
import { pageSignals, type PageSignals } from "./page-signals";

/** Saves at once when nobody sees the page any more, for it may go, and what has failed when somebody is back. */
export function flushWithPage(saves: SaveQueue, signals: PageSignals = pageSignals): Dispose {
  const flush = () => void saves.flush().catch(noop);
  const stops = [
    signals.onHide(flush),
    signals.onReturn(() => {
      if (saves.state$.peek().kind === "failed") flush();
    }),
  ];
  return () => stops.forEach((stop) => stop());
}
