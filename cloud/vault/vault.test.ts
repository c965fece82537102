/*
 * Plays a whole sign-in over HTTP against a test cloud, with two users: begin, allow at the
 * provider's page, then finish with what the redirect carries.
 */
import { expect, test } from "vitest";
import { startTestCloud } from "../test-cloud";
import { signInTo } from "../test-sign-in";

test("only who has begun a sign-in can finish it, once, and at a page of ours", async () => {
  const { settings } = await startTestCloud();
  const credentials = `${settings.endpoints.PROD.vaultServiceURL}/v1/credential/oauth2/vaultlet`;
  const [alex, linxiao] = await Promise.all(
    ["alex", "linxiao"].map((uid) => signInTo(settings.webAppURL, uid)),
  );
  const post = (url: string, cookie = "", body: object = {}) =>
    fetch(url, { method: "POST", headers: { cookie }, body: JSON.stringify(body) });
  const begin = (callbackURL: string) =>
    post(credentials, alex, { name: "Mail", type: "google_docs_oauth2", isUserDefined: false, callbackURL });

  expect((await begin("https://evil.example/")).status).toBe(400);
  const { url } = (await (await begin(settings.webAppURL)).json()) as { url: string };
  // No cookie is sent, as the address itself names the session. The redirect isn't followed,
  // because its location holds the session's id and token.
  const allowed = await fetch(url, {
    method: "POST",
    body: new URLSearchParams({ answer: "allow" }),
    redirect: "manual",
  });
  const answer = Object.fromEntries(new URL(allowed.headers.get("location")!).searchParams);
  const finish = async (cookie?: string, changes = {}) =>
    (await post(`${credentials}/save`, cookie, { ...answer, ...changes })).status;
  // The order matters: both refusals must leave the session in place for the rightful attempt,
  // which then uses it up, so that the repeat finds nothing.
  expect(await finish(linxiao)).toBe(403);
  expect(await finish(alex, { authToken: "guessed" })).toBe(403);
  expect(await finish(alex)).toBe(200);
  expect(await finish(alex)).toBe(404);
});
