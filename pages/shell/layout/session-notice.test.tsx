/*
 * Takes one notice through a session that ends and is found again. The first look at the session
 * gets a 401 and brings up the offer, and a focus event then prompts a second look that takes it
 * away, with no press of the button.
 */
import { act } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { replaceDeployment } from "#/pages/client/deployment";
import { renderInEnglish } from "#/pages/kit/render-in-english";
import { SessionCheck } from "#/pages/session/session-check";
import { SessionNotice } from "./session-notice";

test("whoever has signed in again in another tab isn't asked to do so in this one", async () => {
  const restore = replaceDeployment({ endpoints: { PROD: { apiURL: "" } }, profilePath: "/profile" });
  // Only the first answer is a 401. The next line sets what every later call gets, the same user
  // "ann" the check was made for.
  const fetched = vi.fn().mockResolvedValueOnce(new Response(null, { status: 401 }));
  vi.stubGlobal("fetch", fetched.mockResolvedValue(Response.json({ uid: "ann" })));
  const check = new SessionCheck("ann");
  const { findByRole, queryByRole, unmount } = renderInEnglish(
    <SessionNotice sessionCheck={check} signIn={async () => {}} />,
  );
  await act(() => check.check());
  await findByRole("button", { name: "Sign in" });
  await act(async () => void dispatchEvent(new Event("focus")));
  await vi.waitFor(() => expect(queryByRole("status")).toBeNull());
  unmount();
  check.dispose();
  restore();
});
