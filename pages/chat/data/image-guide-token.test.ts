import { expect, test, vi } from "vitest";
import { MemoryStorage } from "#/base/memory-storage";
import type { KeyStoreRequest } from "#/contracts/host/key-store";
import { ProtectedStorage } from "#/pages/client/protected-storage";
import { agentInstructions, cachedSessionToken, maskToken, sessionTokenTtl } from "./image-guide-token";

/**
 * Reversing twice gives the text back, so one function serves both to protect and to reveal.
 */
const turnAround = (text: string) => text.split("").toReversed().join("");
const keyStore = async (request: KeyStoreRequest) =>
  turnAround("protect" in request ? request.protect : request.reveal);

test("a token lies on the disk only as the host has encrypted it, for its own user and until it expires", async () => {
  const disk = new MemoryStorage();
  const record = { expiresAt: 1000, sessionToken: "secret" };
  await cachedSessionToken("alex", new ProtectedStorage(keyStore, disk)).write(record);
  expect([...disk.texts]).toEqual([
    ["zavik-kesh-image-guide-session-token:alex", turnAround(JSON.stringify(record))],
  ]);

  // A second ProtectedStorage over the same disk acts as a page after a reload: it has only what
  // was written there.
  const restarted = new ProtectedStorage(keyStore, disk);
  // Kim's miss clears only kim's key, so alex's record is still there at 999. At 1000 it has
  // expired, since expiresAt must be greater than now, and that read removes it.
  expect(await cachedSessionToken("kim", restarted).read(999)).toBeUndefined();
  expect(await cachedSessionToken("alex", restarted).read(999)).toEqual(record);
  expect(await cachedSessionToken("alex", restarted).read(1000)).toBeUndefined();
  expect(disk.texts.size).toBe(0);
});

test("without a key store the token stays in memory", async () => {
  const disk = new MemoryStorage();
  const record = { expiresAt: 1000, sessionToken: "secret" };
  const token = cachedSessionToken("alex", new ProtectedStorage(async () => undefined, disk));
  await token.write(record);
  expect([await token.read(0), disk.texts.size]).toEqual([record, 0]);
});

// The last two cases each break one field: an empty token, and an expiry that is text.
test.each(["not JSON", "{}", '{"sessionToken":"","expiresAt":9}', '{"sessionToken":"x","expiresAt":"9"}'])(
  "a record that holds %s is removed",
  async (text) => {
    const storage = new ProtectedStorage(keyStore, new MemoryStorage());
    vi.spyOn(storage, "getItem").mockResolvedValue(text);
    const remove = vi.spyOn(storage, "removeItem");
    expect([await cachedSessionToken("alex", storage).read(0), remove.mock.calls.length]).toEqual([
      undefined,
      1,
    ]);
  },
);

test("the instructions show a token that can't be read off the screen", () => {
  expect(["12345678", "123456789", "1234567890"].map(maskToken)).toEqual([
    "********",
    "1234*6789",
    "1234**7890",
  ]);
  // In a plain replacement string "$&" would insert the matched placeholder, so this token shows
  // that it is put in literally.
  expect(agentInstructions("login XXXXXXXXXXXXXXX", "$&$&$&$&$&")).toEqual({
    copied: "login $&$&$&$&$&",
    displayed: "login $&$&**$&$&",
  });
  // A fraction is rounded down; whatever isn't a positive finite number gives the default of 1800.
  expect([90.7, 0, -1, "90", undefined, Infinity].map(sessionTokenTtl)).toEqual([
    90, 1800, 1800, 1800, 1800, 1800,
  ]);
});
