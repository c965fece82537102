import { expect, test } from "vitest";
import { answerKeyStoreRequest } from "./key-store";
import { RecordedDesktop } from "./shell/recorded-desktop";

test("a page gets back what it had protected, if there is a key store, and nothing else", async () => {
  const desktop = new RecordedDesktop();
  desktop.hasKeyStore = true;
  const stored = await answerKeyStoreRequest(desktop, { protect: "令牌" });
  expect(stored).toMatch(/^[\w+/=]+$/);
  expect(await answerKeyStoreRequest(desktop, { reveal: stored })).toBe("令牌");
  for (const request of [undefined, "令牌", { protect: 1 }]) {
    await expect(answerKeyStoreRequest(desktop, request)).rejects.toThrow(TypeError);
  }
  desktop.hasKeyStore = false;
  expect(await answerKeyStoreRequest(desktop, { protect: "令牌" })).toBeUndefined();
});
