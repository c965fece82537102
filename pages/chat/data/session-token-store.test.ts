/*
 * Checks that a session token leaves both the state and the disk when it expires or when its store
 * is disposed. Fake timers drive the store's regular look at the clock, and a real token cache
 * writes to a disk in memory.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { MemoryStorage } from "#/base/memory-storage";
import { ProtectedStorage } from "#/pages/client/protected-storage";
import { cachedSessionToken, type SessionToken } from "./image-guide-token";
import { SessionTokenStore } from "./session-token-store";

beforeEach(() => void vi.useFakeTimers());

/**
 * Shared by the tests, so each has to leave it empty for the next.
 */
const disk = new MemoryStorage();
const keyStore = async () => "encrypted";

function openStore(create: () => Promise<SessionToken>) {
  return new SessionTokenStore({
    create,
    cache: cachedSessionToken("alex", new ProtectedStorage(keyStore, disk)),
  });
}

// The token lasts 90 s and the store looks every 10 s: awake, the ninth look finds it expired;
// after the sleep, the first does.
test.each([
  { name: "while somebody waits for it", sleptMs: 0, waitedMs: 90_000 },
  { name: "while the machine sleeps", sleptMs: 9 * 3_600_000, waitedMs: 10_000 },
])("a token that expires $name goes from the screen and the disk", async ({ sleptMs, waitedMs }) => {
  const store = openStore(async () => ({ session_token: "secret", expires_in: 90 }));
  await store.load();
  // Moves the clock without running timers, as a sleeping machine does.
  vi.setSystemTime(Date.now() + sleptMs);
  await vi.advanceTimersByTimeAsync(waitedMs - 1);
  expect([store.$.state$.value, disk.texts.size]).toEqual([{ kind: "ready", sessionToken: "secret" }, 1]);
  await vi.advanceTimersByTimeAsync(1);
  expect([store.$.state$.value, disk.texts.size]).toEqual([{ kind: "none" }, 0]);
  store.dispose();
});

test("a token that arrives when its user has signed out leaves nothing behind", async () => {
  let answer!: (token: SessionToken) => void;
  const store = openStore(() => new Promise((resolve) => void (answer = resolve)));
  const asked = store.regenerate();
  // Lets the request start, so that `answer` is set before it is called.
  await vi.advanceTimersByTimeAsync(0);
  store.dispose();
  answer({ session_token: "secret", expires_in: 90 });
  await asked;
  // The late token never reaches the state, which stays at "loading".
  expect([store.$.state$.value.kind, disk.texts.size]).toEqual(["loading", 0]);
});
