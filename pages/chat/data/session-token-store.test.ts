import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { MemoryStorage } from "#/base/memory-storage";
import type { SessionToken } from "#/contracts/users";
import { ProtectedStorage } from "#/pages/client/protected-storage";
import { cachedSessionToken } from "./image-guide-token";
import { SessionTokenStore } from "./session-token-store";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const disk = new MemoryStorage();
const keyStore = async () => "encrypted";

function openStore(create: () => Promise<SessionToken>) {
  return new SessionTokenStore({
    create,
    cache: cachedSessionToken("alex", new ProtectedStorage(keyStore, disk)),
  });
}

test("a token goes from the screen and the disk when it expires", async () => {
  const store = openStore(async () => ({ session_token: "secret", expires_in: 90 }));
  await store.load();
  await vi.advanceTimersByTimeAsync(89_999);
  expect([store.$.state$.value, disk.texts.size]).toEqual([{ kind: "ready", sessionToken: "secret" }, 1]);
  await vi.advanceTimersByTimeAsync(1);
  expect([store.$.state$.value, disk.texts.size]).toEqual([{ kind: "none" }, 0]);
  store.dispose();
});

test("a token that arrives when its user has signed out leaves nothing behind", async () => {
  let answer!: (token: SessionToken) => void;
  const store = openStore(() => new Promise((resolve) => void (answer = resolve)));
  const asked = store.regenerate();
  await vi.advanceTimersByTimeAsync(0);
  store.dispose();
  answer({ session_token: "secret", expires_in: 90 });
  await asked;
  expect([store.$.state$.value.kind, disk.texts.size]).toEqual(["loading", 0]);
});
