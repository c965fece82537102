import { z } from "zod";

/** A user's own invitation, which a few friends can accept when they sign up. */
export const RegisterInvitation = z.object({
  invitationCode: z.string(),
  /** How often it was accepted, and how often it still can be. */
  totalRedemptions: z.number(),
  remainingRedemptions: z.number(),
  redemptions: z.array(
    z.object({
      inviteeId: z.string(),
      inviteeUsername: z.string(),
      acceptedAt: z.union([z.string(), z.number()]),
    }),
  ),
});
export type RegisterInvitation = z.infer<typeof RegisterInvitation>;
