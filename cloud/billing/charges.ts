/*
 * Stores the charges of each user in a collection with one record per day, keyed by that day's
 * local midnight. `add` appends to the day's record and `of` joins the days again, while `invent`
 * replaces everything with a made-up history that it writes through `add`.
 */
import { randomUUID } from "node:crypto";
import { seededRandom } from "#/base/seeded-random";
import type { BillingLogEntry } from "#/contracts/billing";
import type { CloudState } from "../service";

export type Use = Pick<Charge, "source" | "subject">;

export interface Charge extends BillingLogEntry {
  readonly source: string;
  readonly subject: string;
  readonly debitCredit: number;
}

/**
 * `share` is the relative weight of one such charge in the sum, not how often it occurs: each
 * sample is equally likely to be drawn.
 */
const samples: readonly (Use & { readonly share: number })[] = [
  { source: "SERVICE_LLM", subject: "zavik-agent", share: 3 },
  { source: "SERVICE_LLM", subject: "qwen3.5-plus", share: 1 },
  { source: "SERVICE_MERIX_API", subject: "gpt-image-1", share: 5 },
  { source: "SERVICE_LLM", subject: "kimi-k2.5", share: 2 },
  { source: "SERVICE_ZAVIK_CONNECTOR", subject: "web-search", share: 1 },
  { source: "SERVICE_CLOUD_TASK", subject: "", share: 2 },
];
const sampleDays = 28;
const day = 24 * 3600 * 1000;

/** What the users have paid with their credits. Those of a day are one record, so that thousands stay few files. */
export class Charges {
  readonly #state: CloudState;

  constructor(state: CloudState) {
    this.#state = state;
  }

  /** The newest first. */
  of(uid: string): Charge[] {
    // The lists within the days are in the order of their adding, so the sorting has to come after
    // they are joined.
    return [...this.#days(uid).values()].flat().toSorted((a, b) => b.createdAt - a.createdAt);
  }

  add(uid: string, use: Use, debitCredit: number, createdAt: number): void {
    const date = startOfDay(createdAt).toString();
    const charge = {
      eventID: randomUUID(),
      source: use.source,
      subject: use.subject,
      debitCredit,
      createdAt,
    };
    // The day's list is replaced by a longer one instead of being pushed to, so that the change
    // goes through the collection's `set`.
    this.#days(uid).set(date, [...(this.#days(uid).get(date) ?? []), charge]);
  }

  /** In the place of all there was: `count` charges over the last weeks, which come to `credits`. */
  invent(uid: string, count: number, credits: number, now: number): void {
    const random = seededRandom(count);
    const uses = Array.from({ length: count }, () => {
      const { share, ...use } = samples[Math.floor(random() * samples.length)]!;
      // The weight varies between half and one and a half times the sample's. The power draws ages
      // towards today: 0.25 becomes 0.125, which is 3.5 days ago instead of 7.
      return { use, share: share * (0.5 + random()), age: random() ** 1.5 * sampleDays * day };
    });
    const whole = uses.reduce((sum, { share }) => sum + share, 0);
    this.#days(uid).clear();
    for (const { use, share, age } of uses) {
      // Weights of 3 and 1 split 2 credits into 1.5 and 0.5. With a count of 0 the loop doesn't
      // run, so nothing is divided by a `whole` of 0.
      this.add(uid, use, exact((credits * share) / whole), Math.floor(now - age));
    }
  }

  #days(uid: string): Map<string, Charge[]> {
    return this.#state.collection("charges", uid);
  }
}

/**
 * Midnight in the time zone of the process, in milliseconds; `add` and the daily statistics both
 * rely on it for the same limits of a day.
 */
export function startOfDay(time: number): number {
  return new Date(time).setHours(0, 0, 0, 0);
}

/** Without the traces of binary fractions. */
export function exact(credits: number): number {
  return Math.round(credits * 1e6) / 1e6;
}
