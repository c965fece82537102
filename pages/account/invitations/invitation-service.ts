import { singleFlight } from "#/base/single-flight";
import type { RegisterInvitation } from "#/contracts/invitations";
import { ConsoleAPIError, consoleRequest } from "#/pages/client/console-request";
import { backendEndpoints } from "#/pages/client/endpoints";
import { unread } from "#/pages/client/records/unread";

export class RegisterInvitationAPIError extends ConsoleAPIError {
  override readonly name = "RegisterInvitationAPIError";

  /** The invitation itself is at fault: it is used up, or never was one. */
  get isUnavailable(): boolean {
    return /invitation is not active|archived|no redemptions|fully used|unavailable|invalid/i.test(
      this.message,
    );
  }
}

/** The signed-in user's own invitation. */
export const fetchRegisterInvitation = (): Promise<RegisterInvitation> =>
  ask("/api/promotion/register_invitations");

/** Tells whether somebody can still accept it. */
export async function checkInvitationActivation(code: string): Promise<boolean> {
  const query = new URLSearchParams({ invitation_code: code });
  return !!(await ask(`/api/promotion/register_invitations/activation?${query}`));
}

/** Tells whether the signed-in user has ever accepted one. */
export async function fetchInvitationAccepted(): Promise<boolean> {
  const { hasAccepted } = await ask<{ hasAccepted: boolean }>(
    "/api/promotion/register_invitations/is_accepted",
  );
  return hasAccepted;
}

/** Claims the reward, and tells whether it was granted. Calls that overlap claim it once. */
export const acceptInvitation = singleFlight(async (code: string): Promise<boolean> => {
  const body = JSON.stringify({ invitation_code: code });
  return !!(await ask("/api/promotion/user_accepted", { method: "PUT", body }));
});

function ask<T>(path: string, options?: RequestInit): Promise<T> {
  const url = backendEndpoints.consoleServerURL + path;
  return consoleRequest(url, unread<T>, options, (...details) => new RegisterInvitationAPIError(...details));
}
