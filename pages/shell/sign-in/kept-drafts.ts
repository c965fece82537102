import type { Dispose } from "#/base/lifetime";
import { storedKeys } from "#/base/page-storage";
import { fieldsOf } from "#/base/read-fields";
import { draftPrefix } from "#/pages/client/chat-drafts";
import { KeptRecords } from "#/pages/client/kept-records";
import { openWindows, windowId } from "#/pages/client/open-windows";
import { forgetAtSignOut } from "#/pages/session/forget-user";

/** Under this name the storage of a window tells whose it is. */
export const ownerKey = "zavik-session-user";
/** Each page has a record of its own. Earlier versions had one for all, under this very name. */
const keptPrefix = "zavik-drafts-of-closed-window";
const keyOf = (page: string) => `${keptPrefix}:${page}`;
/** What people were about to say, and what of it had come back to them. */
const prefixes = [draftPrefix, "zavik-chat-untaken:"];
/** What is typed within this time is kept together. Long texts are in the window's storage after half a second. */
const gatherMs = 1000;
/** So often one looks whether what is kept has been sent: the service may take it long after the last key. */
const lookMs = 5000;

let opened: KeptRecords | undefined;
const openRecords = () => (opened ??= new KeptRecords());

/**
 * Keeps what somebody is writing for when their window goes, and its storage with it: people restart the program for an update,
 * on macOS they close the window of a program that goes on, and a program may crash.
 */
export function keepDrafts(records = openRecords(), page = windowId): Dispose {
  let last = "{}";
  let timer: ReturnType<typeof setTimeout> | undefined;
  let typedAt: number | undefined;
  const keep = () => {
    typedAt = undefined;
    const owner = sessionStorage.getItem(ownerKey);
    // Whoever must sign in first is sent to the browser, and finds what the last window has kept when they are back.
    if (!owner) return;
    const keys = prefixes.flatMap((prefix) => storedKeys(sessionStorage, prefix));
    clearTimeout(timer);
    if (keys.length > 0) timer = setTimeout(keep, lookMs);
    const drafts = Object.fromEntries(keys.map((key) => [key, sessionStorage.getItem(key)]));
    const text = JSON.stringify(drafts);
    if (text === last) return;
    last = text;
    const key = keyOf(page);
    void records.change(keys.length > 0 ? { entering: [[key, { owner, drafts }]] } : { leaving: [key] });
  };
  // What has been sent must not come back, so that only typing waits.
  const keepSoon = ({ type }: Event) => {
    clearTimeout(timer);
    const isTyping = type === "input";
    // Whoever types without a pause mustn't wait for one.
    if (isTyping) typedAt ??= Date.now();
    timer = setTimeout(keep, isTyping ? typedAt! + gatherMs - Date.now() : 0);
  };
  const occasions = ["keydown", "click", "input"];
  for (const name of occasions) addEventListener(name, keepSoon);
  // The window hears of it after all who listen at the document, and may still have had something to store.
  addEventListener("visibilitychange", keep);
  keep();
  return () => {
    clearTimeout(timer);
    for (const name of occasions) removeEventListener(name, keepSoon);
    removeEventListener("visibilitychange", keep);
  };
}

/** Brings those of pages that have ended into a new window of the same user. Nobody else ever gets them. */
export async function takeKeptDrafts(
  uid: string,
  isNewWindow: boolean,
  records = openRecords(),
): Promise<void> {
  const found = await records.read(keptPrefix);
  if (found.size === 0) return;
  const pages = new Set([...(await openWindows())].map(keyOf));
  const left = [...found].filter(([key]) => !pages.has(key));
  void records.change({ leaving: left.map(([key]) => key) });
  if (!isNewWindow) return;
  for (const { owner, drafts } of left.map(([, record]) => fieldsOf(record))) {
    if (owner !== uid) continue;
    for (const [key, text] of Object.entries(fieldsOf(drafts))) {
      // What was written since, before it was known by whom, is newer.
      if (!sessionStorage.getItem(key)) sessionStorage.setItem(key, String(text));
    }
  }
}

forgetAtSignOut((userId) =>
  openRecords().update(keptPrefix, (found) => ({
    leaving: [...found].filter(([, record]) => fieldsOf(record).owner === userId).map(([key]) => key),
  })),
);
