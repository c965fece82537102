import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { keepDraftsOfClosedWindow } from "./kept-drafts";
import { claimSessionStorage } from "./page-owner";

const draftKey = "zavik.chat.input-draft.__new__";
const user = { uid: "ann", username: "ann", nickname: "Ann", email: "", url: "" };

const clear = () => [localStorage, sessionStorage].forEach((storage) => storage.clear());
beforeEach(clear); // other tests may have left something
afterEach(() => {
  vi.restoreAllMocks();
  clear();
});

test.each([
  { next: "ann", since: "", found: "Dear diary" },
  { next: "ann", since: "Hello", found: "Hello" },
  { next: "bob", since: "", found: null },
])("what ann was about to say when her window closed: $next finds $found", ({ next, since, found }) => {
  const stop = keepDraftsOfClosedWindow();
  const turn = (visibility: DocumentVisibilityState) => {
    vi.spyOn(document, "visibilityState", "get").mockReturnValue(visibility);
    dispatchEvent(new Event("visibilitychange"));
  };
  claimSessionStorage(user);
  sessionStorage.setItem(draftKey, "Old");
  turn("hidden");
  turn("visible");
  expect(localStorage.length).toBe(0); // what has been sent since must not come back
  sessionStorage.setItem(draftKey, "Dear diary");
  turn("hidden");
  sessionStorage.clear();
  if (since) sessionStorage.setItem(draftKey, since);
  turn("hidden"); // the browser signs them in
  turn("visible");
  claimSessionStorage({ ...user, uid: next });
  expect([sessionStorage.getItem(draftKey), localStorage.length]).toEqual([found, 0]);
  stop();
});
