import type { SubscriptionSchedule } from "#/contracts/billing";
import type { Clock, CloudState } from "../service";
import { month, type Wallets } from "./wallets";

export interface Subscription {
  readonly plans: readonly string[];
  readonly schedules: readonly SubscriptionSchedule[];
  /** Milliseconds since the epoch; absent for plans that were only pretended. */
  readonly paidUntil?: number;
}

/** What is on offer. `extra` is what comes on top of each purchase of credits. */
export const planOffers = new Map([
  ["ai_pro", { name: "Pro", dollars: 20, credits: 22, extra: 0.1 }],
  ["ai_max", { name: "Max", dollars: 100, credits: 120, extra: 0.2 }],
]);

const none: Subscription = { plans: [], schedules: [] };

/** The plan of each user, which brings them credits every month. */
export class Subscriptions {
  readonly #subscriptions: Map<string, Subscription>;
  readonly #clock: Clock;
  readonly #wallets: Wallets;

  constructor(state: CloudState, clock: Clock, wallets: Wallets) {
    this.#subscriptions = state.collection("plans");
    this.#clock = clock;
    this.#wallets = wallets;
  }

  of(uid: string): Subscription {
    let subscription = this.#subscriptions.get(uid) ?? none;
    while (subscription.paidUntil && subscription.paidUntil <= this.#clock.now()) {
      const { schedules, plans, paidUntil } = subscription;
      const next = schedules[0] ? schedules[0].targetPlan : plans[0];
      if (next) this.#begin(uid, next, paidUntil);
      else this.#subscriptions.set(uid, none);
      subscription = this.#subscriptions.get(uid)!;
    }
    return subscription;
  }

  set(uid: string, change: Partial<Subscription>): void {
    this.#subscriptions.set(uid, { ...this.of(uid), ...change });
  }

  /** More begins at once; less, or nothing at all, when the month is over. */
  change(uid: string, target: string | undefined): void {
    const { plans, paidUntil = this.#clock.now() + month } = this.of(uid);
    const plan = plans[0];
    const price = (id = "") => planOffers.get(id)?.dollars ?? 0;
    if (target === plan) this.set(uid, { schedules: [] });
    else if (target && price(target) > price(plan)) this.#begin(uid, target, this.#clock.now());
    else if (plan) {
      const currentPeriodEnd = Math.floor(paidUntil / 1000);
      const reason = target ? "update" : "cancel";
      const schedule = { scheduled: true, plan, targetPlan: target, reason, currentPeriodEnd };
      this.set(uid, { paidUntil, schedules: [schedule] });
    }
  }

  #begin(uid: string, plan: string, from: number): void {
    this.#subscriptions.set(uid, { plans: [plan], schedules: [], paidUntil: from + month });
    this.#wallets.addCredits(uid, `subscription_${plan}`, planOffers.get(plan)?.credits ?? 0, month);
  }
}
