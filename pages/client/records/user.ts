import { needed, oneOf, otherwise, type Read, recordReader, textOf } from "#/base/read-fields";

const fields = {
  uid: needed(textOf),
  username: otherwise(textOf, ""),
  nickname: otherwise(textOf, ""),
  /** The picture's address; empty without one. */
  url: otherwise(textOf, ""),
};

/** Whoever signs up by telephone, for one, has no address for e-mail. */
export type User = Read<typeof readUser>;
export const readUser = recordReader({ ...fields, email: otherwise(textOf, "") });

/** What anybody may know of a user. */
export type UserSummary = Read<typeof readUserSummary>;
export const readUserSummary = recordReader({ ...fields, role: oneOf("trusted", "official") });
