import { setTimeout as sleep } from "node:timers/promises";
import type { Clock } from "./service";

/** The system's clock, whose pauses can be shortened or drawn out: at a pace of 10 the services work ten times as fast. */
export class PacedClock implements Clock {
  pace = 1;

  now(): number {
    return Date.now();
  }

  async wait(milliseconds: number, signal?: AbortSignal): Promise<void> {
    if (milliseconds > 0) await sleep(milliseconds / this.pace, undefined, { signal, ref: false });
  }
}
