import { ReactiveMap } from "#/base/reactive-map";
import type { Timers } from "#/pages/client/clock";
import { RequestError } from "#/pages/client/request-error";

/** Why something takes so long: the service answers that it has failed, or doesn't answer. */
export type HoldUp = "failing" | "unanswered";

const patienceMs = 10_000;

/** Knows which conversations keep their user waiting, and why. */
export class HoldUps {
  /** Of each conversation that is not ready after ten seconds. */
  readonly late = new ReactiveMap<string, HoldUp>();
  readonly #timers: Timers;
  readonly #reasons = new Map<string, HoldUp>();

  constructor(timers: Timers) {
    this.#timers = timers;
  }

  /** The user waits until this has ended. */
  watch(id: string, work: Promise<void>): Promise<void> {
    const stop = this.#timers.after(patienceMs, () =>
      this.late.set(id, this.#reasons.get(id) ?? "unanswered"),
    );
    const end = () => {
      stop();
      this.late.delete(id);
      this.#reasons.delete(id);
    };
    work.then(end, end);
    return work;
  }

  /** A try has failed, and another one follows. */
  note(id: string, error: unknown): void {
    const reason = error instanceof RequestError ? "failing" : "unanswered";
    this.#reasons.set(id, reason);
    if (this.late.has(id)) this.late.set(id, reason);
  }
}
