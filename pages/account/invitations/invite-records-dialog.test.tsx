/*
 * Renders the dialog for an invitee whose name holds U+202E, the right-to-left override, and
 * checks that this character doesn't reach the page.
 */
import { afterEach, expect, test } from "vitest";
import { cell } from "#/base/cell";
import { leaveUser, renderForUser } from "#/pages/session/render-for-user";
import type { InvitationStore } from "./invitation-store";
import { InviteRecordsDialog } from "./invite-records-dialog";

afterEach(leaveUser);

test("whoever has accepted an invitation can't turn the text around their name", async () => {
  const redemptions = [{ inviteeId: "1", inviteeUsername: "Ben \u202Enna", acceptedAt: 1 }];
  const state$ = cell({ invitation: { invitationCode: "ANN", redemptions }, isLoading: false });
  await renderForUser(
    <InviteRecordsDialog store={{ $: { state$ } } as unknown as InvitationStore} onClose={() => {}} />,
  );
  // Shows that the name was drawn at all; on an empty page the next check would pass too.
  expect(document.body.textContent).toContain("Ben ");
  expect(document.body.textContent).not.toContain("\u202E");
});
