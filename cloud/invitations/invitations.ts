/*
 * Keeps who owns which code and who accepted whose invitation, both in collections of the cloud's
 * state. Totals are counted from the acceptances each time, so there is no counter to keep in
 * step. Callers ask `inviterOf` and `hasAccepted` before they call `accept`, which records and
 * pays unconditionally.
 */
import { randomBytes } from "node:crypto";
import type { RegisterInvitation } from "#/contracts/invitations";
import { month, type Wallets } from "../billing/wallets";
import type { Clock, CloudState } from "../service";

interface Acceptance {
  readonly inviterId: string;
  readonly inviteeId: string;
  readonly inviteeUsername: string;
  readonly acceptedAt: string;
}

/** How many friends can accept one invitation. */
const limit = 5;
const reward = 1; // dollar

/** Every user has one invitation. Whoever accepts it, once in their life, gets credits, and so does the inviter. */
export class Invitations {
  /**
   * From the code to the uid of its owner.
   */
  readonly #codes: Map<string, string>;
  /**
   * Keyed by the invitee's uid, which leaves room for one acceptance per user.
   */
  readonly #acceptances: Map<string, Acceptance>;
  readonly #clock: Clock;
  readonly #wallets: Wallets;

  constructor(state: CloudState, clock: Clock, wallets: Wallets) {
    this.#codes = state.collection("invitation-codes");
    this.#acceptances = state.collection("accepted-invitations");
    this.#clock = clock;
    this.#wallets = wallets;
  }

  of(uid: string): RegisterInvitation {
    let code = [...this.#codes].find(([, owner]) => owner === uid)?.[0];
    // The first question about a user creates the code: four random bytes as eight hex digits,
    // such as "9F3A01BC". Later calls find it again by its owner.
    if (!code) this.#codes.set((code = randomBytes(4).toString("hex").toUpperCase()), uid);
    const accepted = [...this.#acceptances.values()].filter(({ inviterId }) => inviterId === uid);
    return {
      invitationCode: code,
      totalRedemptions: accepted.length,
      remainingRedemptions: limit - accepted.length,
      redemptions: accepted.toReversed(),
    };
  }

  /** Whose invitation it is, if somebody can still accept it. */
  inviterOf(code: string): string | undefined {
    const uid = this.#codes.get(code);
    // After two acceptances 5 - 2 = 3 places remain; after five there are none, and the code
    // counts as unknown.
    return uid && this.of(uid).remainingRedemptions > 0 ? uid : undefined;
  }

  hasAccepted(uid: string): boolean {
    return this.#acceptances.has(uid);
  }

  accept(inviterId: string, invitee: { readonly uid: string; readonly username: string }): void {
    // A second call for the same invitee would replace this record and still pay both sides again.
    this.#acceptances.set(invitee.uid, {
      inviterId,
      inviteeId: invitee.uid,
      inviteeUsername: invitee.username,
      acceptedAt: new Date(this.#clock.now()).toISOString(),
    });
    this.#wallets.addCredits(invitee.uid, "bonus_register", reward, month);
    this.#wallets.addCredits(inviterId, "bonus_promoter", reward, month);
  }
}
