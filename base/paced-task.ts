import type { Dispose } from "./lifetime";
import { growingPause } from "./retry";

interface PacedTaskOptions {
  /** The pause after a run. It grows while the task is called for again and again. */
  readonly pauseMs: number;
  readonly maxPauseMs: number;
  /** Lets a run that has succeeded be followed by the next one at once. */
  readonly onlyAfterFailures?: boolean;
  readonly clock: {
    now(): number;
    after(ms: number, callback: () => void): Dispose;
  };
  /** From 0 up to 1. */
  readonly random?: () => number;
}

/**
 * Something that may have to be done at any time. It is done at once, one run at a time, and ever more rarely while it is
 * called for in close succession. There is some chance in the pauses, so that not all clients come back together.
 */
export class PacedTask {
  readonly #run: () => Promise<unknown>;
  readonly #options: PacedTaskOptions;
  #isRunning = false;
  #isCalledFor = false;
  #stopTimer: Dispose | undefined;
  /** How many runs came in close succession. */
  #count = 0;
  #pauseMs = 0;
  #freeAt = -Infinity;

  /** `run` reports its failures itself, and calls for another run where it needs one. */
  constructor(run: () => Promise<unknown>, options: PacedTaskOptions) {
    this.#run = run;
    this.#options = options;
  }

  call(): void {
    this.#isCalledFor = true;
    if (this.#isRunning || this.#stopTimer) return;
    const { clock } = this.#options;
    const wait = Math.min(this.#freeAt - clock.now(), this.#pauseMs); // the clock may have been set back
    if (wait > 0) this.#stopTimer = clock.after(wait, () => void this.#start());
    else void this.#start();
  }

  /** What has made the task fail may be over, so it needs no pause any more. */
  hurry(): void {
    this.#count = 0;
    this.#freeAt = -Infinity;
    if (this.#stopTimer) void this.#start();
  }

  async #start(): Promise<void> {
    this.#stopTimer?.();
    this.#stopTimer = undefined;
    this.#isRunning = true;
    this.#isCalledFor = false;
    const { clock, onlyAfterFailures, random = Math.random } = this.#options;
    const hasRested = clock.now() - this.#freeAt > this.#pauseMs;
    this.#count = hasRested ? 1 : this.#count + 1;
    const needsPause = await this.#run().then(
      () => !onlyAfterFailures,
      () => true,
    );
    this.#pauseMs = needsPause ? growingPause(this.#count, this.#options) * (0.75 + random() / 2) : 0;
    this.#freeAt = clock.now() + this.#pauseMs;
    if (!needsPause) this.#count = 0;
    this.#isRunning = false;
    if (this.#isCalledFor) this.call();
  }
}
