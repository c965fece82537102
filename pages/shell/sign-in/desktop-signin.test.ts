/*
 * Runs the real DesktopSignin against a made-up host and a stubbed fetch, and judges it by the ids
 * exchanged, the state it ends in and the address it reloads at. Links go in through an event
 * emitter, as the host would send them, and the class works them off in a promise chain, so the
 * tests let pending work finish before they look. What the stubbed service answers depends on the
 * ids already exchanged, which is how a test decides who is signed in.
 */
import { expect, test, vi } from "vitest";
import { EventEmitter } from "#/base/event-emitter";
import { SaveQueue } from "#/base/save-queue";
import type { SigninEvents } from "#/contracts/host/signin";
import { replaceDeployment } from "#/pages/client/deployment";
import { flushWithPage } from "#/pages/client/flush-with-page";
import { clearAuthRouteLoaderCache } from "#/pages/client/user-profile";
import { DesktopSignin } from "./desktop-signin";

/** A window in which somebody is signed in or not, and a service that takes every id but "bad". An id begins with its user. */
function openWindow({ signedIn = false, cookiesStay = false, offline = false } = {}) {
  const restoreDeployment = replaceDeployment({
    webAppURL: "https://web.test",
    profilePath: "/profile",
    endpoints: { PROD: { apiURL: "https://api.test" } },
  });
  vi.spyOn(console, "error").mockReturnValue();
  vi.spyOn(console, "warn").mockReturnValue();
  const exchanged: unknown[] = [];
  vi.stubGlobal("fetch", async (url: string, { body }: RequestInit) => {
    if (offline) throw new TypeError("Failed to fetch");
    // Any other request gets a profile, whose uid is the first word of the last entry: after "ann
    // 3" it is "ann", and after "bob" it is "bob". That difference is what makes a change of
    // account visible.
    if (!url.endsWith("/auth_id")) return Response.json({ uid: String(exchanged.at(-1)).split(" ")[0] });
    const { authID } = JSON.parse(body as string) as { authID: string };
    exchanged.push(authID);
    return new Response(null, { status: authID === "bad" ? 401 : 200 });
  });
  const links = new EventEmitter<SigninEvents>();
  const reload = vi.fn<(address: string) => void>();
  const removeTraces = vi.fn(async () => {});
  const signin = new DesktopSignin(
    {
      host: { openExternal: async () => {} },
      telemetry: { capture: async () => {} },
      signin: {
        serverEvents: links,
        isUserSignedIn: async () => signedIn,
        beginSignin: async () => ({ urlScheme: "zavik-ai", nonce: "n" }),
        clearSessionCookies: async () => {
          if (cookiesStay) throw new Error("The cookies are locked");
        },
        removeTraces,
      },
    },
    reload,
  );
  const close = () => {
    // Without this a later window could be given the profile or the deployment of this one, since
    // both are held outside it.
    signin.dispose();
    clearAuthRouteLoaderCache();
    restoreDeployment();
  };
  return {
    signin,
    exchanged,
    reload,
    removeTraces,
    close,
    openLink: (authID: string, isOurs = true) => links.emit("requestSignin", { authID, isOurs }),
  };
}

// A failed exchange leaves the attempt standing, so "good" still works after "bad", while the same
// "bad" is not sent twice because its id was remembered before the exchange. Going back drops the
// attempt, and a link that then arrives is ignored until the next login.
test.each([
  { steps: ["open good"], exchanged: [], ends: "signed-out" },
  { steps: ["log in", "open good"], exchanged: ["good"], ends: "signed-in" },
  { steps: ["log in", "open good", "get another"], exchanged: ["good"], ends: "signed-in" },
  { steps: ["log in", "open bad", "open bad"], exchanged: ["bad"], ends: "signed-out" },
  { steps: ["log in", "open bad", "open good"], exchanged: ["bad", "good"], ends: "signed-in" },
  { steps: ["log in", "go back", "open good"], exchanged: [], ends: "signed-out" },
  { steps: ["log in", "go back", "log in", "open good"], exchanged: ["good"], ends: "signed-in" },
  { steps: ["log in", "get eve", "open good", "get eve"], exchanged: ["good"], ends: "signed-in" },
])(
  "an id counts only while a sign-in is under way, and from nobody else: $steps",
  async ({ steps, exchanged, ends }) => {
    const { signin, close, openLink, ...window } = openWindow();
    // The constructor's check sets the state whenever it finishes, so it has to be over before the
    // first step, or it could overwrite what that step has set.
    await settle();
    for (const step of steps) {
      // The verb chooses the action and the rest is the id: "open good" sends "good" as a link of
      // this sign-in, "get eve" sends "eve" as a foreign one.
      if (step === "log in") await signin.startLogin();
      else if (step === "go back") signin.goBack();
      else openLink(step.replace(/^\w+ /, ""), step.startsWith("open"));
      await settle();
    }
    expect({ exchanged: window.exchanged, ends: signin.$.state$.peek().kind }).toEqual({ exchanged, ends });
    close();
  },
);

test("after a sign-in the browser can still bring another account, and nobody else can; all is saved in its writer's name", async () => {
  const { signin, close, openLink, exchanged, reload, removeTraces } = openWindow();
  const saves = new SaveQueue({ send: async () => exchanged.push("ann saves") });
  const stopSaving = flushWithPage(saves);
  await settle();
  // Nobody is signed in and no attempt runs yet, so this id is dropped before any exchange and is
  // missing from the expected list.
  openLink("ann 1");
  await settle();
  await signin.startLogin();
  openLink("ann 2");
  await vi.waitFor(() => expect(signin.$.state$.peek().kind).toBe("signed-in"));
  openLink("eve", false);
  // The delay of a minute far outlasts the test, so the save can only go out through the flush
  // before "ann 3" is exchanged.
  saves.schedule("diary", () => "Dear diary", 60_000);
  // Both links are sent without a pause. The chain finishes "ann 3" first, finds the same uid and
  // leaves the page alone; "bob" is then compared with ann, differs, and causes the one reload and
  // the one removal of traces.
  openLink("ann 3");
  openLink("bob");
  await vi.waitFor(() => expect(reload).toHaveBeenCalledExactlyOnceWith("/"));
  expect(exchanged).toEqual(["ann 2", "ann saves", "ann 3", "bob"]);
  expect(removeTraces).toHaveBeenCalledOnce();
  stopSaving();
  saves.dispose();
  close();
});

test("pages that ask for a sign-in open again where they were", async () => {
  const { signin, close, openLink, reload } = openWindow({ signedIn: true });
  await settle();
  // The target is remembered only because the state is already "signed-in" here, which is why the
  // window has to settle first.
  await signin.startLogin("https://pages.test/billing");
  openLink("good");
  await vi.waitFor(() => expect(reload).toHaveBeenCalledExactlyOnceWith("https://pages.test/billing"));
  close();
});

test("signing out needs no service, but it needs the cookies to go", async () => {
  const offline = openWindow({ signedIn: true, offline: true });
  // After the reload signOut never settles, so awaiting it would hang the test.
  void offline.signin.signOut();
  await vi.waitFor(() => expect(offline.reload).toHaveBeenCalledExactlyOnceWith("/"));
  offline.close();

  const locked = openWindow({ signedIn: true, cookiesStay: true });
  await expect(locked.signin.signOut()).rejects.toThrow("locked");
  expect([locked.signin.$.state$.peek().kind, locked.reload.mock.calls]).toEqual(["signed-in", []]);
  locked.close();
});

/** Lets everything that has begun come to its end: no step here waits for time. */
const settle = () => new Promise((resolve) => setTimeout(resolve));
