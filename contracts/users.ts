import { z } from "zod";

export const User = z.object({
  uid: z.string(),
  username: z.string(),
  nickname: z.string(),
  email: z.string(),
  /** The picture's address; empty without one. */
  url: z.string(),
});
export type User = z.infer<typeof User>;

/** What anybody may know of a user. */
export const UserSummary = User.omit({ email: true }).extend({
  role: z.enum(["trusted", "official"]).optional(),
});
export type UserSummary = z.infer<typeof UserSummary>;

/** An id that signs a client in once, until it expires. */
export const AuthId = z.object({
  authID: z.string(),
  /** Seconds since the epoch. */
  expireAt: z.int(),
});
export type AuthId = z.infer<typeof AuthId>;

/** Signs in a program that has no cookies, such as an agent on a command line. */
export const SessionToken = z.object({
  session_token: z.string(),
  /** Seconds. */
  expires_in: z.number(),
});
export type SessionToken = z.infer<typeof SessionToken>;
