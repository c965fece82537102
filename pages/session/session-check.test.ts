/*
 * Checks how often refused requests lead to a question about the profile, and what session follows
 * from its answer. Three refusals at once share one check. Once the session is no longer valid,
 * the second burst asks nothing; while it stays valid, each burst asks again.
 */
import { expect, test, vi } from "vitest";
import { authorizedFetch } from "#/pages/client/authorized-fetch";
import { replaceDeployment } from "#/pages/client/deployment";
import { SessionCheck } from "./session-check";

const refused = () => new Response(null, { status: 401 });

test.each([
  { profile: refused, session: "ended", checks: 1 },
  { profile: () => Response.json({ uid: "ben" }), session: "replaced", checks: 1 },
  // Only this one service refuses the user, or nobody can tell.
  { profile: () => Response.json({ uid: "ann" }), session: "valid", checks: 2 },
  { profile: () => new Response(null, { status: 503 }), session: "valid", checks: 2 },
])("refusals that come together are looked into once: $session", async ({ profile, session, checks }) => {
  vi.spyOn(console, "warn").mockReturnValue();
  const restore = replaceDeployment({ endpoints: { PROD: { apiURL: "" } }, profilePath: "/profile" });
  // Every address but the profile's is refused, so each request of a burst reports a refusal.
  const fetched = vi.fn(async (url: string) => (url === "/profile" ? profile() : refused()));
  vi.stubGlobal("fetch", fetched);
  const check = new SessionCheck("ann");
  for (let burst = 0; burst < 2; burst++) {
    await Promise.all(["/a", "/b", "/c"].map((url) => authorizedFetch(url)));
    // Lets the check finish before the next burst, which would otherwise join it.
    await new Promise((resolve) => setTimeout(resolve));
  }
  expect(check.$.session$.peek()).toBe(session);
  expect(fetched.mock.calls.filter(([url]) => url === "/profile")).toHaveLength(checks);
  check.dispose();
  restore();
});
