/*
 * Translates between HTTP and `Invitations`, wrapping results in the envelope that `success` and
 * `refusal` build. Reading routes just report, whereas accepting checks every condition here,
 * because `Invitations.accept` checks none.
 */
import { z } from "zod";
import { type RouteTable, signedInUser } from "../http/routes";
import type { Invitations } from "./invitations";

/**
 * Parsing throws if the code is missing or isn't a string.
 */
const Acceptance = z.object({ invitation_code: z.string() });

/** Lets users invite others: a part of the console server. */
export function invitationRoutes(invitations: Invitations): RouteTable {
  const success = (data: unknown) => ({ json: { success: true, data } });
  return {
    "GET /api/promotion/register_invitations": (request) =>
      success(invitations.of(signedInUser(request).uid)),
    "GET /api/promotion/register_invitations/activation": ({ query }) =>
      success(invitations.inviterOf(query.get("invitation_code") ?? "") !== undefined),
    "GET /api/promotion/register_invitations/is_accepted": (request) =>
      success({ hasAccepted: invitations.hasAccepted(signedInUser(request).uid) }),
    "PUT /api/promotion/user_accepted": async (request) => {
      const user = signedInUser(request);
      // The body is awaited before the first check. From here to `accept` nothing waits, so no
      // other request can take the last place in between.
      const inviterId = invitations.inviterOf(Acceptance.parse(await request.json()).invitation_code);
      // Unknown codes, used-up codes and the user's own code all get the same answer.
      if (!inviterId || inviterId === user.uid) return refusal("The invitation is not active");
      if (invitations.hasAccepted(user.uid)) return refusal("You have accepted an invitation before");
      invitations.accept(inviterId, user);
      return success(true);
    },
  };
}

const refusal = (message: string) => ({ status: 409, json: { success: false, data: null, message } });
