import { expect, test, vi } from "vitest";
import { MemoryStorage } from "#/base/memory-storage";
import { replaceDeployment } from "#/pages/client/deployment";
import { claimInvitation } from "./claim-invitation";
import { buildInviteUrl, readInvitationCode } from "./invitation-links";
import { RegisterInvitationAPIError } from "./invitation-service";
import { claimIOSDeepLinkAutoOpen, isIOSDevice } from "./mobile-app";

/**
 * The message decides the outcome: "FULLY USED" matches the pattern behind isUnavailable whatever
 * its case, and gives "invalid", while "busy" doesn't match and gives "failed".
 */
const refusal = (message: string) => async () => {
  throw new RegisterInvitationAPIError(message, 409);
};

// The asked column lists the expected calls in order. A guest must never reach "own" or
// "accepted", and nobody "accept" once an earlier check has settled the claim.
test.each([
  { of: "no code", code: "", kind: "missing", asked: "" },
  { of: "one's own", code: "MINE", kind: "self_invitation", asked: "own" },
  { of: "a guest", isGuest: true, kind: "need_login", asked: "activation" },
  { of: "a guest, in vain", isGuest: true, activation: false, kind: "invalid", asked: "activation" },
  { of: "a friend", kind: "accepted", asked: "own activation accepted accept" },
  {
    of: "a friend who did before",
    accepted: true,
    kind: "already_accepted",
    asked: "own activation accepted",
  },
  {
    of: "a friend who is refused",
    accept: refusal("FULLY USED"),
    kind: "invalid",
    asked: "own activation accepted accept",
  },
  {
    of: "a friend whom something fails",
    accept: refusal("busy"),
    kind: "failed",
    asked: "own activation accepted accept",
  },
])("the invitation of $of ends in $kind", async (given) => {
  vi.spyOn(console, "error").mockReturnValue();
  const asked: string[] = [];
  const answer = <T>(what: string, value: T) => {
    asked.push(what);
    return Promise.resolve(value);
  };
  const own = { invitationCode: "MINE", totalRedemptions: 0, remainingRedemptions: 5, redemptions: [] };
  const claim = await claimInvitation(given.code ?? "FRIEND", !given.isGuest, {
    fetchRegisterInvitation: () => answer("own", own),
    checkInvitationActivation: () => answer("activation", given.activation ?? true),
    fetchInvitationAccepted: () => answer("accepted", given.accepted ?? false),
    acceptInvitation: async () => {
      // The call is recorded before a refusal is thrown, so that refused attempts show up in the
      // list as well.
      await answer("accept", undefined);
      return given.accept ? given.accept() : true;
    },
  });
  expect([claim.kind, asked.join(" ")]).toEqual([given.kind, given.asked]);
});

test("a link carries any code to the page that it opens, which also knows older links", () => {
  const restore = replaceDeployment({ webAppURL: "https://chat.example" });
  const url = new URL(buildInviteUrl("a b&c"));
  expect(url.origin + url.pathname).toBe("https://chat.example/invite");
  expect(readInvitationCode(url.searchParams)).toBe("a b&c");
  const read = (query: string) => readInvitationCode(new URLSearchParams(query));
  // The blank invitation_code is trimmed to nothing and skipped. Then the order of the aliases
  // counts, not that of the query: invitation comes before invitation_id, so "old" wins over "id".
  expect(read("invitation_code=%20&invitation_id=id&invitation=%20old%20")).toBe("old");
  expect(read("code=x")).toBe("");
  restore();
});

test("a phone opens the mobile application by itself once", () => {
  const device = { userAgent: "Mozilla/5.0 (Macintosh)", platform: "MacIntel" };
  // The device calls itself a Mac in all three cases, so only the number of touch points can tell
  // them apart.
  expect([0, 1, 5].map((maxTouchPoints) => isIOSDevice({ ...device, maxTouchPoints }))).toEqual([
    false,
    false,
    true,
  ]);
  const tab = new MemoryStorage();
  // The second "A" finds the first one remembered in the tab's storage, "B" is new, and an empty
  // code opens nothing.
  const opens = ["A", "A", "B", ""].map((code) => claimIOSDeepLinkAutoOpen(code, tab));
  expect(opens).toEqual([true, false, true, false]);
});
