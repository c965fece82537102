import {
  booleanOf,
  kindReader,
  listReader,
  needed,
  otherwise,
  type Read,
  recordReader,
  textOf,
  timeOf,
} from "#/base/read-fields";

/** What a secret holds: the keys of one service, or any. In the order in which users choose. */
export const secretTypes = [
  "Custom",
  "AWS",
  "AliCloud",
  "Discord",
  "GitHub",
  "GoogleCloud",
  "HuggingFace",
  "Reddit",
  "OpenAI",
  "Slack",
  "SiliconFlow",
] as const;
export type SecretType = (typeof secretTypes)[number];

const item = {
  id: needed(textOf),
  /** No other item of the user is called so. */
  name: needed(textOf),
  /** Which service it is for. */
  type: otherwise(textOf, ""),
  /** Milliseconds since the epoch; 0 where nobody knows. */
  updatedAt: otherwise(timeOf, 0),
};

/** What users keep in a vault: keys of other services, and their own sign-ins to them. */
export type Vaultlet = Read<typeof readVaultlet>;
export const readVaultlet = kindReader("kind", {
  secret: {
    ...item,
    value: listReader(recordReader({ key: needed(textOf), value: needed(textOf) })),
  },
  credential: {
    ...item,
    /** False when the vault's own client has signed in. */
    metadata: otherwise(recordReader({ isUserDefined: otherwise(booleanOf, false) }), {
      isUserDefined: false,
    }),
    /** With it the user has registered at the other service, and needs no client of ours. */
    value: recordReader({
      clientID: otherwise(textOf, ""),
      clientSecret: otherwise(textOf, ""),
      /** Absent where the service knows none. */
      scope: listReader(textOf),
    }),
  },
});

export type Secret = Extract<Vaultlet, { kind: "secret" }>;
export type Credential = Extract<Vaultlet, { kind: "credential" }>;
