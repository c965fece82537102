import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { replaceDeployment } from "./deployment";
import { clearAuthRouteLoaderCache, fetchUserProfile, ProfileUnavailableError } from "./user-profile";

const fetched = vi.fn<typeof fetch>();
let restoreDeployment: () => void;

beforeEach(() => {
  clearAuthRouteLoaderCache();
  vi.stubGlobal("fetch", fetched.mockReset());
  restoreDeployment = replaceDeployment({ endpoints: { PROD: { apiURL: "" } }, profilePath: "/profile" });
});
afterEach(() => {
  restoreDeployment();
});

const refusal = (status: number) => new Response(null, { status });

test("only a refusal makes a guest, and whatever else goes wrong is tried again", async () => {
  fetched.mockRejectedValueOnce(new TypeError("Failed to fetch"));
  fetched.mockResolvedValueOnce(refusal(503));
  fetched.mockResolvedValueOnce(new Response("<h1>Sign in to this hotel's network</h1>"));
  fetched.mockResolvedValueOnce(refusal(401));
  for (let attempt = 0; attempt < 3; attempt++) {
    await expect(fetchUserProfile()).rejects.toThrow(ProfileUnavailableError);
  }
  expect([await fetchUserProfile(), await fetchUserProfile()]).toEqual([undefined, undefined]);
  expect(fetched).toHaveBeenCalledTimes(4);
});

test.each([400, 401, 403, 404, 419])(
  "nobody is signed in when the profile is refused with %i",
  async (status) => {
    fetched.mockResolvedValueOnce(refusal(status));
    expect(await fetchUserProfile()).toBeUndefined();
  },
);

test("a profile that arrives after a sign-out is nobody's", async () => {
  fetched.mockResolvedValueOnce(Response.json({ uid: "former" }));
  fetched.mockResolvedValueOnce(refusal(401));
  const profile = fetchUserProfile();
  clearAuthRouteLoaderCache();
  expect(await profile).toBeUndefined();
});

test("an account that was opened without an address for e-mail can be shown", async () => {
  fetched.mockResolvedValueOnce(Response.json({ uid: "ann", username: "ann", email: null }));
  expect(await fetchUserProfile()).toEqual({ uid: "ann", username: "ann", nickname: "", email: "", url: "" });
});
