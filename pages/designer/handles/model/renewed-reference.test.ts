/*
 * Checks that a reference gets new text only when its id finds a credential whose present name
 * differs; a reference that is right, lost or empty gives undefined.
 */
import { expect, test } from "vitest";
import { renewedReference } from "./renewed-reference";

test.each([
  ["of another name", "${{ZV_CREDENTIAL:mail,Old,1}}", "${{ZV_CREDENTIAL:mail,New,1}}"],
  ["that is right", "${{ZV_CREDENTIAL:mail,New,1}}", undefined],
  ["that is lost", "${{ZV_CREDENTIAL:mail,New,2}}", undefined],
  ["that isn't set", "", undefined],
])("a reference to a credential %s", (_case, value, reference) => {
  const credential = { kind: "credential", id: "1", type: "mail", name: "New", updatedAt: 0 } as const;
  expect(renewedReference(value, [{ ...credential, metadata: { isUserDefined: false } }])).toBe(reference);
});
