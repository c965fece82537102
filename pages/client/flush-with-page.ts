import type { Dispose } from "#/base/lifetime";
import { noop } from "#/base/noop";
import type { SaveQueue } from "#/base/save-queue";
import { sleep } from "#/base/sleep";
import { pageSignals, type PageSignals } from "./page-signals";

const savesOfPage = new Set<SaveQueue>();
const patienceMs = 5000;

/** Saves at once when nobody sees the page any more, for it may go, and what has failed when somebody is back. */
export function flushWithPage(saves: SaveQueue, signals: PageSignals = pageSignals): Dispose {
  const flush = () => void saves.flush().catch(noop);
  const stops = [
    signals.onHide(flush),
    signals.onReturn(() => {
      if (saves.state$.peek().kind === "failed") flush();
    }),
  ];
  savesOfPage.add(saves);
  return () => {
    savesOfPage.delete(saves);
    stops.forEach((stop) => stop());
  };
}

/** Saves what it can of the page within some seconds. Call it before the user signs out: afterwards nobody may save. */
export async function flushPage(): Promise<void> {
  const flushes = [...savesOfPage].map((saves) => saves.flush());
  if (flushes.length > 0) await Promise.race([Promise.allSettled(flushes), sleep(patienceMs)]);
}
