import { cell, observe, type Readable } from "#/base/cell";
import { type Disposable, DisposableBag } from "#/base/lifetime";
import { noop } from "#/base/noop";
import { type Clock, systemClock, Timers } from "#/pages/client/clock";

/** A shorter interruption is nobody's concern. */
const patienceMs = 3000;
const restoredMs = 3000;

/** What to tell of the connection: that it is lost, unless it is back after a moment, and then that it is back. */
export class ConnectionNotice implements Disposable {
  readonly notice$: Readable<"lost" | "restored" | undefined>;
  readonly #bag = new DisposableBag();

  constructor(connected$: Readable<boolean>, clock: Clock = systemClock) {
    const notice$ = cell<"lost" | "restored" | undefined>(undefined);
    const timers = this.#bag.add(new Timers(clock));
    let stopTimer = noop;
    const follow = (isConnected: boolean) => {
      stopTimer();
      if (!isConnected) {
        stopTimer = timers.after(patienceMs, () => notice$.set("lost"));
      } else if (notice$.peek()) {
        notice$.set("restored");
        stopTimer = timers.after(restoredMs, () => notice$.set(undefined));
      }
    };
    this.#bag.add(observe(connected$, follow));
    this.notice$ = notice$;
  }

  dispose(): void {
    this.#bag.dispose();
  }
}
