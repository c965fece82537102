/*
 * Runs a `Launcher` against a faked clock and server and compares the links it opens, for ids that
 * last, run out or arrive too old.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { replaceDeployment } from "#/pages/client/deployment";
import { Launcher } from "./launcher";

let restoreDeployment: () => void;
beforeEach(() => {
  vi.useFakeTimers({ now: 0 });
  restoreDeployment = replaceDeployment({ endpoints: { PROD: { apiURL: "" } }, profilePath: "/profile" });
});
afterEach(() => {
  restoreDeployment();
});

// An id of 300 seconds is replaced at 295, five before its end. One of 4 is already due, so the
// next is asked for at once. With -900 the second is too old as well, and the launcher stops there
// instead of asking forever.
test.each([
  { name: "an id that lasts", lifetimes: [300, 300], after: 200, opened: ["1"] },
  { name: "an id about to expire", lifetimes: [300, 300], after: 296, opened: ["1", "2"] },
  { name: "an id that has waited too long", lifetimes: [4, 300], after: 1, opened: ["1", "2"] },
  { name: "a clock that is wrong", lifetimes: [-900, -900, -900, -900], after: 60, opened: ["1", "2"] },
  { name: "the same id again", lifetimes: [300], after: 296, opened: ["1"] },
  {
    name: "somebody else in the browser since",
    lifetimes: [300, 300, 300],
    users: ["alex", "ben", "ben"],
    after: 595,
    opened: ["1"],
  },
])("$name", async ({ lifetimes, users, after, opened }) => {
  let id = 0;
  vi.stubGlobal("fetch", async (url: string) => {
    if (url.endsWith("/profile")) return Response.json({ uid: users?.[id] ?? "alex" });
    // Once the lifetimes are used up the id stays the same, so its link is not opened a second
    // time.
    if (id < lifetimes.length) id++;
    return Response.json({ authID: String(id), expireAt: Date.now() / 1000 + lifetimes[id - 1]! });
  });
  const links: string[] = [];
  const launcher = new Launcher(
    { scheme: "zavik-ai", nonce: "n" },
    { openLink: (link) => links.push(link), signIn: () => {} },
  );
  await launcher.load();
  // In the last case, 595 seconds take in the refreshes at 295 and 590. Both find Ben, while the
  // launcher still opens for Alex alone.
  await vi.advanceTimersByTimeAsync(after * 1000);
  expect(links).toEqual(opened.map((authID) => `zavik-ai://signin?authID=${authID}&desktop_login_nonce=n`));
  launcher.dispose();
});
