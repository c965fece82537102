/*
 * Renders the invitation page with a stubbed network and takes it from a failed claim through a
 * retry to the user's own invitation, then checks that a refused clipboard is reported as a
 * failure.
 */
import { screen, waitFor } from "@testing-library/react";
import { Navigate, Outlet, Route, Routes } from "react-router";
import { afterEach, expect, test, vi } from "vitest";
import { replaceDeployment } from "#/pages/client/deployment";
import { toasts$ } from "#/pages/kit/toast";
import { leaveUser, press, renderForUser } from "#/pages/session/render-for-user";
import { PageCreditInvite } from "./invite-page";

afterEach(() => {
  leaveUser();
});

test("an invitation that couldn't be looked into is tried again, and a link counts as copied once it is", async () => {
  vi.spyOn(console, "error").mockReturnValue();
  const restore = replaceDeployment({
    webAppURL: "https://chat.test",
    endpoints: { PROD: { consoleServerURL: "https://console.test" } },
  });
  let isUp = false;
  // The answer gives no counts, so none are taken as used and all 5 redemptions remain. Its code
  // equals the one in the address, which makes the retry end in "self_invitation" with its copy
  // button.
  vi.stubGlobal("fetch", async () =>
    isUp ? Response.json({ data: { invitationCode: "MINE" } }) : new Response("", { status: 503 }),
  );
  await renderForUser(
    <Routes>
      <Route path="/" element={<Navigate to="/invite?invitation_code=MINE" />} />
      <Route element={<Outlet context={{ isLoggedIn: true }} />}>
        <Route path="/invite" element={<PageCreditInvite />} />
      </Route>
    </Routes>,
  );
  await screen.findByText("Could not claim this reward");
  isUp = true;
  await press("Try again");
  await screen.findByRole("button", { name: "Copy invite link" });

  vi.stubGlobal("navigator", { clipboard: { writeText: () => Promise.reject(new Error("Not allowed")) } });
  await press("Copy invite link");
  // Exactly one toast may appear, so a success message beside the failure would break the test.
  await waitFor(() => expect(toasts$.peek()).toHaveLength(1));
  expect(toasts$.peek()[0]!.content).toBe("Failed to copy invite link");
  restore();
});
