import { z } from "zod";

/** What users keep in a vault: keys of other services, and their own sign-ins to them. */
const item = {
  id: z.string(),
  /** No other item of the user is called so. */
  name: z.string(),
  /** Which service it is for. */
  type: z.string(),
  /** Milliseconds since the epoch. */
  updatedAt: z.number(),
};

const Secret = z.object({
  ...item,
  kind: z.literal("secret"),
  value: z.array(z.object({ key: z.string(), value: z.string() })).optional(),
});
type Secret = z.infer<typeof Secret>;

/** With it the user has registered at the other service, and needs no client of ours. */
const OwnClient = z.object({
  clientID: z.string(),
  clientSecret: z.string(),
  /** Absent where the service knows none. */
  scope: z.array(z.string()).optional(),
});

const Credential = z.object({
  ...item,
  kind: z.literal("credential"),
  /** False when the vault's own client has signed in. */
  metadata: z.object({ isUserDefined: z.boolean() }),
  value: OwnClient.optional(),
});
export type Credential = z.infer<typeof Credential>;

export type Vaultlet = Secret | Credential;

export interface VaultPage {
  readonly vaultlets?: readonly Vaultlet[];
  readonly nextToken?: string | undefined;
}

export const SecretInput = Secret.omit({ id: true, kind: true });
export type SecretInput = z.infer<typeof SecretInput>;

/** Asks for the page on which the user signs in to another service. */
export const SignInRequest = OwnClient.partial().extend({
  name: z.string(),
  type: z.string(),
  isUserDefined: z.boolean(),
  /** Where the browser goes afterwards, with a `SignInReturn` in its query. */
  callbackURL: z.string(),
});
export type SignInRequest = z.infer<typeof SignInRequest>;

/** What finishes a sign-in, once. */
export const SignInReturn = z.object({ sessionID: z.string().min(1), authToken: z.string().min(1) });
export type SignInReturn = z.infer<typeof SignInReturn>;
