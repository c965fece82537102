import { attempt } from "#/base/attempt";
import { tryParseJson } from "#/base/json";
import type { Dispose } from "#/base/lifetime";
import { storedKeys } from "#/base/page-storage";
import { fieldsOf } from "#/base/read-fields";
import { draftPrefix } from "#/pages/client/chat-drafts";

/** Under this name the storage of a window tells whose it is. */
export const ownerKey = "zavik-session-user";
const keptKey = "zavik-drafts-of-closed-window";
/** What people were about to say, and what of it had come back to them. */
const prefixes = [draftPrefix, "zavik-chat-untaken:"];

/**
 * Keeps what somebody has written when their window closes: a window's storage goes with it, but people restart the program
 * for an update, and on macOS they close the window of a program that goes on.
 */
export function keepDraftsOfClosedWindow(): Dispose {
  const keep = () => {
    const owner = sessionStorage.getItem(ownerKey);
    // Whoever must sign in first is sent to the browser, and finds what the last window has kept when they are back.
    if (!owner) return;
    if (document.visibilityState === "visible") return localStorage.removeItem(keptKey);
    const keys = prefixes.flatMap((prefix) => storedKeys(sessionStorage, prefix));
    const drafts = Object.fromEntries(keys.map((key) => [key, sessionStorage.getItem(key)]));
    const kept = { owner, drafts };
    attempt("[drafts] they go with the window", () => localStorage.setItem(keptKey, JSON.stringify(kept)));
  };
  // The window hears of it after all who listen at the document, and may still have had something to store.
  addEventListener("visibilitychange", keep);
  return () => removeEventListener("visibilitychange", keep);
}

/** Brings them into a new window of the same user. Nobody else ever gets them. */
export function takeKeptDrafts(uid: string, isNewWindow: boolean): void {
  const { owner, drafts } = fieldsOf(tryParseJson(localStorage.getItem(keptKey) ?? ""));
  localStorage.removeItem(keptKey);
  if (!isNewWindow || owner !== uid) return;
  for (const [key, text] of Object.entries(fieldsOf(drafts))) {
    // What was written since, before it was known by whom, is newer.
    if (!sessionStorage.getItem(key)) sessionStorage.setItem(key, String(text));
  }
}
