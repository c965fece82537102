import { trackLifetime } from "#/base/leaks";
import type { Disposable, Dispose } from "#/base/lifetime";
import { noop } from "#/base/noop";
import { ConnectionError } from "./connection-error";

/** The time, and what is to happen later. */
export interface Clock {
  now(): number;
  /** Calls back once after the given milliseconds. The answer calls it off. */
  after(ms: number, callback: () => void): Dispose;
}

export const systemClock: Clock = {
  now: () => Date.now(),
  after(ms, callback) {
    const timer = setTimeout(callback, ms);
    return () => clearTimeout(timer);
  },
};

/** The timers of one owner, called off together when it goes. */
export class Timers implements Clock, Disposable {
  readonly #clock: Clock;
  readonly #running = new Set<Dispose>();
  #disposed = false;

  constructor(clock: Clock) {
    this.#clock = clock;
  }

  now(): number {
    return this.#clock.now();
  }

  /** Once the owner has gone, nothing begins any more. */
  after(ms: number, callback: () => void): Dispose {
    if (this.#disposed) return noop;
    const untrack = trackLifetime("A timer");
    const stop = () => {
      untrack?.();
      this.#running.delete(stop);
      cancel();
    };
    const cancel = this.#clock.after(ms, () => {
      stop();
      callback();
    });
    this.#running.add(stop);
    return stop;
  }

  every(ms: number, callback: () => void): void {
    this.after(ms, () => {
      this.every(ms, callback);
      callback();
    });
  }

  /** Never ends when the owner goes meanwhile. */
  readonly sleep = (ms: number): Promise<void> =>
    new Promise((resolve) => {
      this.after(ms, resolve);
    });

  /** The service's answer, if it comes in time. */
  async limit<T>(answer: Promise<T>, ms: number, message: string): Promise<T> {
    let stop = noop;
    const late = new Promise<never>((_, reject) => {
      stop = this.after(ms, () => reject(new ConnectionError(message)));
    });
    try {
      return await Promise.race([answer, late]);
    } finally {
      stop();
    }
  }

  dispose(): void {
    this.#disposed = true;
    for (const stop of [...this.#running]) stop();
  }
}
