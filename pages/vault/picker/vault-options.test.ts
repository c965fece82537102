/*
 * Checks how a stored vault reference is brought up to date against a vault holding a single
 * renamed credential.
 */
import { expect, test } from "vitest";
import type { Vaultlet } from "#/pages/client/records/vault";
import { currentReference } from "./vault-options";

const renamed: Vaultlet = {
  id: "7",
  name: "Work mail",
  kind: "credential",
  type: "google_oauth2",
  updatedAt: 1,
  metadata: { isUserDefined: true },
};

// In turn: id 7 is found and takes the new name; id 8 is unknown and stays as written; a secret's
// last part is a key, so 7 matches no credential and the bare text only gains its wrapping; an
// empty text stays empty.
test.each([
  ["credential", "${{ZV_CREDENTIAL:google_oauth2,Mail,7}}", "${{ZV_CREDENTIAL:google_oauth2,Work mail,7}}"],
  ["credential", "${{ZV_CREDENTIAL:google_oauth2,Mail,8}}", "${{ZV_CREDENTIAL:google_oauth2,Mail,8}}"],
  ["secret", "Custom,Mail,7", "${{ZV_SECRET:Custom,Mail,7}}"],
  ["secret", "", ""],
] as const)("a %s that was chosen as %s is now %s", (kind, value, current) => {
  expect(currentReference(kind, value, [renamed])).toBe(current);
});
