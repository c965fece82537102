import { randomUUID } from "node:crypto";
import type { BalanceLot, SubscriptionSchedule } from "#/contracts/billing";
import type { Clock, CloudState } from "../service";

interface Plan {
  readonly plans: readonly string[];
  readonly schedules: readonly SubscriptionSchedule[];
}

const day = 24 * 3600 * 1000;

/** The credits and plans of each user. */
export class Wallets {
  readonly #state: CloudState;
  readonly #clock: Clock;
  readonly #plans: Map<string, Plan>;

  constructor(state: CloudState, clock: Clock) {
    this.#state = state;
    this.#clock = clock;
    this.#plans = state.collection("plans");
  }

  /** Where the user's credits come from, the newest first. */
  lotsOf(uid: string): BalanceLot[] {
    return [...this.#lots(uid).values()].toReversed();
  }

  buyCredits(uid: string, dollars: number): void {
    const id = randomUUID();
    this.#lots(uid).set(id, { id, sourceType: "purchased", originalCredit: dollars, currentCredit: dollars });
  }

  /** Leaves the user this much and nothing else. */
  setCredits(uid: string, dollars: number): void {
    const earlier = [...this.#lots(uid).keys()];
    this.buyCredits(uid, dollars); // first, since a wallet without any lot gets those of a new user
    for (const id of earlier) this.#lots(uid).delete(id);
  }

  planOf(uid: string): Plan {
    return this.#plans.get(uid) ?? { plans: [], schedules: [] };
  }

  setPlan(uid: string, change: Partial<Plan>): void {
    this.#plans.set(uid, { ...this.planOf(uid), ...change });
  }

  #lots(uid: string): Map<string, BalanceLot> {
    const lots = this.#state.collection<BalanceLot>("balance-lots", uid);
    if (lots.size === 0) for (const lot of this.#firstLots()) lots.set(lot.id, lot);
    return lots;
  }

  #firstLots(): BalanceLot[] {
    const now = this.#clock.now();
    const lots = [
      { serviceScope: "Cloud Task", sourceType: "bonus_register", originalCredit: 2, currentCredit: 2 },
      { sourceType: "purchased", originalCredit: "5", currentCredit: "0" },
      { sourceType: "purchased", originalCredit: "20", currentCredit: "13.47" },
      {
        serviceScope: "general",
        sourceType: "bonus_monthly",
        originalCredit: "3",
        currentCredit: "2.18",
        expiresAt: now + 12 * day,
      },
    ];
    return lots.map((lot) => ({ id: randomUUID(), ...lot }));
  }
}
