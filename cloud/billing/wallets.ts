import { randomUUID } from "node:crypto";
import type { BalanceLot } from "#/contracts/billing";
import type { Clock, CloudState } from "../service";
import { type Charge, Charges, exact, type Use } from "./charges";

interface Lot extends BalanceLot {
  readonly originalCredit: number;
  readonly currentCredit: number;
}

const day = 24 * 3600 * 1000;
export const month = 30 * day;

/** The credits of each user, and what they went to. */
export class Wallets {
  readonly #state: CloudState;
  readonly #clock: Clock;
  readonly #charges: Charges;

  constructor(state: CloudState, clock: Clock) {
    this.#state = state;
    this.#clock = clock;
    this.#charges = new Charges(state);
  }

  /** Where the user's credits come from, the newest first. */
  lotsOf(uid: string): Lot[] {
    const now = this.#clock.now();
    return [...this.#lots(uid).values()]
      .filter(({ originalCredit, expiresAt }) => originalCredit > 0 && (!expiresAt || expiresAt > now))
      .toReversed();
  }

  /** The newest first. */
  chargesOf(uid: string): Charge[] {
    this.#lots(uid); // a new wallet comes with a history
    return this.#charges.of(uid);
  }

  /** `sourceType` tells where they come from, such as "purchased" or "bonus_register". */
  addCredits(uid: string, sourceType: string, dollars: number, validFor?: number): void {
    const expiresAt = validFor && this.#clock.now() + validFor;
    const lots = this.#lots(uid);
    const id = randomUUID();
    lots.set(id, { id, sourceType, originalCredit: dollars, currentCredit: dollars, expiresAt });
  }

  /** Leaves the user this much and nothing else. */
  setCredits(uid: string, dollars: number): void {
    const earlier = [...this.#lots(uid).keys()];
    this.addCredits(uid, "purchased", dollars); // first, since a wallet without any lot gets those of a new user
    for (const id of earlier) this.#lots(uid).delete(id);
  }

  /** In the place of what was paid so far: so many charges. */
  inventCharges(uid: string, count: number): void {
    this.#lots(uid);
    this.#charges.invent(uid, count, count * 0.02, this.#clock.now());
  }

  canPay(uid: string): boolean {
    return this.#spendable(uid).length > 0;
  }

  /** Takes what there is when it isn't enough, for the service has done its work. */
  pay(uid: string, use: Use, dollars: number): void {
    let due = dollars;
    for (const lot of this.#spendable(uid)) {
      const taken = Math.min(due, lot.currentCredit);
      if (taken <= 0) break;
      this.#lots(uid).set(lot.id, { ...lot, currentCredit: exact(lot.currentCredit - taken) });
      due = exact(due - taken);
    }
    this.#charges.add(uid, use, exact(dollars - due), this.#clock.now());
  }

  /** Only credits of general scope pay for replies. Those that expire soonest go first. */
  #spendable(uid: string): Lot[] {
    return this.lotsOf(uid)
      .filter(
        ({ serviceScope = "general", currentCredit }) => serviceScope === "general" && currentCredit > 0,
      )
      .toSorted((a, b) => (a.expiresAt ?? Infinity) - (b.expiresAt ?? Infinity) || 0);
  }

  #lots(uid: string): Map<string, Lot> {
    const lots = this.#state.collection<Lot>("balance-lots", uid);
    if (lots.size === 0) {
      const now = this.#clock.now();
      for (const lot of firstLots(now)) lots.set(lot.id, lot);
      const general = [...lots.values()].filter(({ serviceScope = "general" }) => serviceScope === "general");
      const spent = general.reduce((sum, lot) => sum + lot.originalCredit - lot.currentCredit, 0);
      this.#charges.invent(uid, 60, spent, now);
    }
    return lots;
  }
}

function firstLots(now: number): Lot[] {
  const lots = [
    { serviceScope: "Cloud Task", sourceType: "bonus_register", originalCredit: 2, currentCredit: 2 },
    { sourceType: "purchased", originalCredit: 5, currentCredit: 0 },
    { sourceType: "purchased", originalCredit: 20, currentCredit: 13.47 },
    {
      serviceScope: "general",
      sourceType: "bonus_monthly",
      originalCredit: 3,
      currentCredit: 2.18,
      expiresAt: now + 12 * day,
    },
  ];
  return lots.map((lot) => ({ id: randomUUID(), ...lot }));
}
