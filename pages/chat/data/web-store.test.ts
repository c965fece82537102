/*
 * Sends one message through a guest's store and checks that an error about logging in comes back
 * while the stubbed fetch stays untouched. The same store then shows that a further store is
 * shared and goes with its owner.
 */
import { expect, test, vi } from "vitest";
import { cell } from "#/base/cell";
import { guestUser } from "#/pages/client/user-profile";
import { WebStore } from "./web-store";

test("a guest's store asks no service, and owns the further stores that are made for it", async () => {
  vi.spyOn(console, "error").mockReturnValue();
  const fetch = vi.fn();
  vi.stubGlobal("fetch", fetch);
  const store = new WebStore(guestUser, cell("en"));
  const { chatStore } = store;
  await chatStore.dataLoaded;
  await chatStore.completion({ input: "Hello" });
  const [question, answer] = chatStore.$.conversationMessages$.value!;
  expect(question!.parts$.peek()).toMatchObject([{ text: "Hello" }]);
  expect(answer!.parts$.peek()).toMatchObject([{ errorText: expect.stringContaining("Login required") }]);
  expect(fetch).not.toHaveBeenCalled();

  const create = vi.fn(() => ({ dispose: vi.fn() }));
  const further = store.use(create);
  // The function itself is the key: a second arrow function with the same body would make a second
  // store.
  expect(store.use(create)).toBe(further);
  store.dispose();
  expect(create).toHaveBeenCalledOnce();
  expect(further.dispose).toHaveBeenCalledOnce();
  vi.unstubAllGlobals();
});
