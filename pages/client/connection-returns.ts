import { sleep } from "#/base/sleep";
import { pageSignals, type PageSignals } from "./page-signals";

const pauseMs = 10_000;

/** Ends when a connection that broke off is worth another try: the network is back, or some time has passed. */
export async function connectionReturns(
  signal: AbortSignal,
  signals: PageSignals = pageSignals,
): Promise<void> {
  const back = new AbortController();
  const stop = signals.onReturn(() => back.abort());
  try {
    await sleep(pauseMs, AbortSignal.any([signal, back.signal]));
  } catch {
    signal.throwIfAborted();
  } finally {
    stop();
  }
}
