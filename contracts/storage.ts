import { z } from "zod";

/** Lets a user's pages use the object storage for a while, below a prefix of their own. */
export const StsToken = z.object({
  credentials: z.object({
    accessKeyId: z.string(),
    secretAccessKey: z.string(),
    sessionToken: z.string(),
  }),
  storage: z.object({
    endpoint: z.string(),
    /** The domain that serves the bucket itself: files open there. */
    cname: z.string(),
    region: z.string(),
    bucket: z.string(),
    prefix: z.string(),
  }),
  /** "exceeded" where no room is left; anything else allows uploads. */
  quota: z.object({ status: z.string() }).optional(),
});
export type StsToken = z.infer<typeof StsToken>;

/** Asks for a link that lasts longer than a grant. The key is relative to the user's prefix. */
export const SignatureInput = z.object({
  method: z.literal("GET"),
  key: z.string(),
  expires: z.number().positive(),
});
export type SignatureInput = z.infer<typeof SignatureInput>;
