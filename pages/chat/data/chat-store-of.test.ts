/*
 * Runs a guest's chat from loading to a finished turn, and checks that the refusal shows up as an
 * answer without any network request.
 */
import { expect, test, vi } from "vitest";
import { cell } from "#/base/cell";
import { guestUser } from "#/pages/client/user-profile";
import { WebStore } from "#/pages/session/web-store";
import { chatStoreOf } from "./chat-store-of";

test("a guest's chat asks no service", async () => {
  vi.spyOn(console, "error").mockReturnValue();
  const fetch = vi.fn();
  // Stubbed before the stores are built, so that a request during their construction would be
  // counted too.
  vi.stubGlobal("fetch", fetch);
  const webStore = new WebStore(guestUser, cell("en"));
  const chatStore = chatStoreOf(webStore);
  await chatStore.dataLoaded;
  await chatStore.completion({ input: "Hello" });
  const [question, answer] = chatStore.$.conversationMessages$.value!;
  expect(question!.parts$.peek()).toMatchObject([{ text: "Hello" }]);
  expect(answer!.parts$.peek()).toMatchObject([{ errorText: expect.stringContaining("Login required") }]);
  expect(fetch).not.toHaveBeenCalled();
  webStore.dispose();
});
