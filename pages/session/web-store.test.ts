/*
 * Checks that stores made through `storePerUser` are kept per user and disposed with their
 * `WebStore`.
 */
import { expect, test, vi } from "vitest";
import { cell } from "#/base/cell";
import { guestUser } from "#/pages/client/user-profile";
import { storePerUser, WebStore } from "./web-store";

test("each user has one store of a kind, which goes with the user's others", () => {
  const files = storePerUser("files", ({ user }) => ({ owner: user.uid, dispose: vi.fn() }));
  const [ann, ben] = ["ann", "ben"].map((uid) => new WebStore({ ...guestUser, uid }, cell("en"))) as [
    WebStore,
    WebStore,
  ];
  const filesOfAnn = files(ann);
  expect(files(ann)).toBe(filesOfAnn);
  expect(files(ben).owner).toBe("ben");
  ann.dispose();
  expect(filesOfAnn.dispose).toHaveBeenCalledOnce();
  // Ben's `WebStore` was made last and took over the global, so disposing Ann's leaves it there.
  // Only Ben's own disposal removes it.
  expect((globalThis as { __webStore?: object }).__webStore).toEqual({ files: files(ben) });
  ben.dispose();
  expect(globalThis).not.toHaveProperty("__webStore");
});
