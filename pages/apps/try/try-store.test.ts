/*
 * Plays one awkward order of answers against TryStore through a stubbed fetch: a star is set while
 * the first list of stars is still under way, that list comes late, and then another star is
 * refused.
 */
import { expect, test, vi } from "vitest";
import { cell } from "#/base/cell";
import { replaceDeployment } from "#/pages/client/deployment";
import { TryStore } from "./try-store";

test("a star stays though an older list of stars comes late, and isn't given when the service refuses it", async () => {
  const PROD = { searchURL: "https://search.test", consoleServerURL: "https://console.test" };
  const restore = replaceDeployment({ endpoints: { PROD } });
  let answerLate!: (names: readonly string[]) => void;
  const answer = (data: readonly string[]) => Response.json({ data: { data } });
  // Resolved by hand, so that the test decides when the first list arrives.
  const late = new Promise<Response>((resolve) => {
    answerLate = (names) => resolve(answer(names));
  });
  // Requests for the starred names take these in turn: the late one first, then the list that
  // already has the new star.
  const answers = [late, answer(["lists", "weather"])];
  let refuses = false;
  vi.stubGlobal("fetch", async (input: RequestInfo | URL) => {
    const url = new Request(input).url;
    // Must come before the next check, because "/user/starred" contains "/star" too.
    if (url.includes("/user/starred")) return answers.shift()!;
    if (url.includes("/star")) return refuses ? new Response("busy", { status: 500 }) : Response.json({});
    return Response.json({ data: [] });
  });
  const store = new TryStore(cell("en"), "alex");
  const loading = store.ensureStarredPackageNames();
  // Cancels the list under way and, as no names are known yet, asks for them again. The empty list
  // that arrives next must not take the star away.
  await store.toggleStarPackage("weather");
  answerLate([]);
  await loading;
  refuses = true;
  // The service is asked before the cell changes, so a refusal throws early and "translator" is
  // missing below.
  await expect(store.toggleStarPackage("translator")).rejects.toThrow(
    "Starring package failed with status 500: busy",
  );
  expect(store.$.starredPackageNames$.peek()).toEqual(["lists", "weather"]);
  store.dispose();
  vi.unstubAllGlobals();
  restore();
});
