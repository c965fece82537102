/*
 * Holds a user's own invitation in an observable state and works out how many redemptions are used
 * and left. Components read the state and call load, which reports success and failure through it.
 * A failed reload keeps the last known invitation beside the error, so readers must be ready for
 * both at once.
 */
import { cell, type Readable } from "#/base/cell";
import type { Disposable } from "#/base/lifetime";
import { singleFlight } from "#/base/single-flight";
import { storePerUser } from "#/pages/session/web-store";
import { fetchRegisterInvitation, type RegisterInvitation } from "./invitation-service";

interface InvitationState {
  readonly invitation?: RegisterInvitation;
  readonly isLoading: boolean;
  readonly error?: unknown;
}

/** How many friends can accept one invitation. */
export const inviteRedemptionTotal = 5;

/** One user's own invitation. */
export class InvitationStore implements Disposable {
  readonly $: { readonly state$: Readable<InvitationState> };

  readonly #state$ = cell<InvitationState>({ isLoading: false });

  constructor() {
    this.$ = { state$: this.#state$ };
  }

  /** Never fails: the state tells, and keeps what was known. */
  readonly load = singleFlight(async (): Promise<RegisterInvitation | undefined> => {
    const { invitation: former } = this.#state$.peek();
    // The spread keeps the former invitation and error visible while loading; success then drops
    // the error.
    this.#state$.set({ ...this.#state$.peek(), isLoading: true });
    try {
      const invitation = await fetchRegisterInvitation();
      this.#state$.set({ invitation, isLoading: false });
    } catch (error) {
      console.error("Failed to load register invitation:", error);
      this.#state$.set({ invitation: former, isLoading: false, error });
    }
    // After a failure this is the former invitation, or undefined if none was ever loaded.
    return this.#state$.peek().invitation;
  });

  dispose(): void {
    this.#state$.dispose();
  }
}

export const invitationStoreOf = storePerUser("invitationStore", () => new InvitationStore());

export const redemptionsUsed = (invitation: RegisterInvitation): number =>
  Math.max(0, invitation.totalRedemptions ?? invitation.redemptions?.length ?? 0);

/**
 * The server's count wins. Without it, 2 used leave 5 - 2 = 3, and more than 5 used leave 0.
 */
export const redemptionsRemaining = (invitation: RegisterInvitation): number =>
  Math.max(0, invitation.remainingRedemptions ?? inviteRedemptionTotal - redemptionsUsed(invitation));
