/*
 * Runs the checks of an invitation code one after another and turns the first that settles the
 * matter into a Claim. Failures come back as a value too, so callers need no catch. The reward is
 * asked for only once the activation check has passed and no earlier acceptance was found.
 */
import {
  acceptInvitation,
  checkInvitationActivation,
  fetchInvitationAccepted,
  fetchRegisterInvitation,
  type RegisterInvitation,
  RegisterInvitationAPIError,
} from "./invitation-service";

/** What has come of opening an invitation. */
export type Claim =
  | { readonly kind: "missing" | "invalid" | "need_login" | "already_accepted" | "accepted" }
  | { readonly kind: "self_invitation"; readonly invitation: RegisterInvitation }
  | { readonly kind: "failed"; readonly error: unknown };

const service = {
  fetchRegisterInvitation,
  checkInvitationActivation,
  fetchInvitationAccepted,
  acceptInvitation,
};

/** Claims the reward of an invitation, if the user may have it. Guests learn whether it is worth to sign up. */
export async function claimInvitation(code: string, isLoggedIn: boolean, ask = service): Promise<Claim> {
  if (!code) return { kind: "missing" };
  if (isLoggedIn) {
    // If this lookup fails, own is undefined and the claim goes on without the comparison.
    const own = await ask.fetchRegisterInvitation().catch((error: unknown) => {
      console.error("Failed to check own register invitation:", error);
    });
    if (own?.invitationCode === code) return { kind: "self_invitation", invitation: own };
  }
  try {
    if (!(await ask.checkInvitationActivation(code))) return { kind: "invalid" };
    // Guests stop only after the activation check, so a dead code is reported before they sign up.
    if (!isLoggedIn) return { kind: "need_login" };
    if (await ask.fetchInvitationAccepted()) return { kind: "already_accepted" };
    return { kind: (await ask.acceptInvitation(code)) ? "accepted" : "invalid" };
  } catch (error) {
    console.error("Failed to activate register invitation:", error);
    const isUnavailable = error instanceof RegisterInvitationAPIError && error.isUnavailable;
    return isUnavailable ? { kind: "invalid" } : { kind: "failed", error };
  }
}
