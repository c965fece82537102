import {
  anythingOf,
  booleanOf,
  either,
  listReader,
  needed,
  numberOf,
  otherwise,
  type Read,
  type Reader,
  recordReader,
  textOf,
} from "#/base/read-fields";
import { singleFlight } from "#/base/single-flight";
import { ConsoleAPIError, consoleRequest } from "#/pages/client/console-request";
import { backendEndpoints } from "#/pages/client/endpoints";

export class RegisterInvitationAPIError extends ConsoleAPIError {
  override readonly name = "RegisterInvitationAPIError";

  /** The invitation itself is at fault: it is used up, or never was one. */
  get isUnavailable(): boolean {
    return /invitation is not active|archived|no redemptions|fully used|unavailable|invalid/i.test(
      this.message,
    );
  }
}

const readRedemptions = listReader(
  recordReader({
    inviteeId: otherwise(textOf, ""),
    inviteeUsername: otherwise(textOf, ""),
    acceptedAt: either(textOf, numberOf),
  }),
);

/** A user's own invitation, which a few friends can accept when they sign up. */
export type RegisterInvitation = Read<typeof readInvitation>;
const readInvitation = recordReader({
  invitationCode: needed(textOf),
  /** How often it was accepted, and how often it still can be. */
  totalRedemptions: numberOf,
  remainingRedemptions: numberOf,
  /** Absent where it can't be told who they were. */
  redemptions: (value: unknown) => readRedemptions(value ?? null),
});

/** The signed-in user's own invitation. */
export const fetchRegisterInvitation = (): Promise<RegisterInvitation> =>
  ask("/api/promotion/register_invitations", readInvitation);

/** Tells whether somebody can still accept it. */
export async function checkInvitationActivation(code: string): Promise<boolean> {
  const query = new URLSearchParams({ invitation_code: code });
  return !!(await ask(`/api/promotion/register_invitations/activation?${query}`, anythingOf));
}

/** Tells whether the signed-in user has ever accepted one. */
export async function fetchInvitationAccepted(): Promise<boolean> {
  const { hasAccepted } = await ask(
    "/api/promotion/register_invitations/is_accepted",
    recordReader({ hasAccepted: needed(booleanOf) }),
  );
  return hasAccepted;
}

/** Claims the reward, and tells whether it was granted. Calls that overlap claim it once. */
export const acceptInvitation = singleFlight(async (code: string): Promise<boolean> => {
  const body = JSON.stringify({ invitation_code: code });
  return !!(await ask("/api/promotion/user_accepted", anythingOf, { method: "PUT", body }));
});

function ask<T>(path: string, read: Reader<T>, options?: RequestInit): Promise<T> {
  const url = backendEndpoints.consoleServerURL + path;
  return consoleRequest(url, read, options, (...details) => new RegisterInvitationAPIError(...details));
}
