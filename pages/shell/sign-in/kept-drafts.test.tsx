/*
 * Plays the life of a draft across windows: it is written under an owner, the session storage is
 * emptied as if the window had gone, and claiming the storage again shows what comes back. Fake
 * timers drive the waits in keepDrafts, so time passes only where a test advances it.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { keepDrafts } from "./kept-drafts";
import { claimSessionStorage } from "./page-owner";

const draftKey = "zavik.chat.input-draft.__new__";
const user = { uid: "ann", username: "ann", nickname: "Ann", email: "", url: "" };

const clear = () => [localStorage, sessionStorage].forEach((storage) => storage.clear());
beforeEach(() => {
  clear(); // other tests may have left something
  vi.useFakeTimers();
});
afterEach(() => {
  clear();
});

async function write(text: string, event: string): Promise<void> {
  if (text) sessionStorage.setItem(draftKey, text);
  else sessionStorage.removeItem(draftKey);
  dispatchEvent(new Event(event));
  // Typing is gathered for 1000 ms before it is kept; other events set a timer of 0 ms, which
  // still needs this call to fire.
  await vi.advanceTimersByTimeAsync(event === "input" ? 1000 : 0);
}

test.each([
  { next: "ann", since: "", found: "Dear diary" },
  { next: "ann", since: "Hello", found: "Hello" },
  { next: "bob", since: "", found: null },
])("what ann was writing when her window went: $next finds $found", async ({ next, since, found }) => {
  // Records of open windows are left alone, so the page needs a name that no open window has. A
  // different name for each case keeps their records apart.
  const stop = keepDrafts(undefined, `page that ends before ${next} finds ${found}`);
  await claimSessionStorage(user);
  await write("Dear diary", "input");
  sessionStorage.clear();
  if (since) sessionStorage.setItem(draftKey, since);
  // No owner is stored at this moment, so this must not replace or remove the record with the
  // window's present contents.
  dispatchEvent(new Event("visibilitychange")); // the browser signs them in
  await claimSessionStorage({ ...user, uid: next });
  expect(sessionStorage.getItem(draftKey)).toBe(found);

  sessionStorage.clear();
  await claimSessionStorage(user);
  // The first claim removed the record, even when it was bob's, so a second one finds nothing.
  expect(sessionStorage.getItem(draftKey)).toBeNull();
  stop();
});

test("what is typed without a pause is kept meanwhile", async () => {
  const stop = keepDrafts(undefined, "page of a fast writer");
  await claimSessionStorage(user);
  // Input comes at 0, 600 and 1200 ms. The wait counts from the first, so "Dear d" is kept at 1000
  // ms; "Dear diary" would follow at 2200 ms, but the window goes at 1800.
  for (const text of ["Dear", "Dear d", "Dear diary"]) {
    sessionStorage.setItem(draftKey, text);
    for (const event of ["keydown", "input"]) dispatchEvent(new Event(event));
    await vi.advanceTimersByTimeAsync(600);
  }
  sessionStorage.clear();
  await claimSessionStorage(user);
  expect(sessionStorage.getItem(draftKey)).toBe("Dear d");
  stop();
});

test.each([
  ["with a key", () => write("", "keydown")],
  [
    "and taken later",
    async () => {
      sessionStorage.removeItem(draftKey);
      await vi.advanceTimersByTimeAsync(5000);
    },
  ],
])("what has been sent %s doesn't come back", async (way, send) => {
  const stop = keepDrafts(undefined, `page that has sent ${way}`);
  await claimSessionStorage(user);
  await write("Hello", "input");
  await send();
  sessionStorage.clear();
  await claimSessionStorage(user);
  expect(sessionStorage.getItem(draftKey)).toBeNull();
  stop();
});
