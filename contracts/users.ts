import { z } from "zod";

export type User = z.infer<typeof userSchema>;
export const userSchema = z.object({
  uid: z.string(),
  username: z.string(),
  nickname: z.string(),
  email: z.string(),
  /** The picture's address; empty without one. */
  url: z.string(),
});
