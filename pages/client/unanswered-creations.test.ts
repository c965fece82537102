/*
 * Makes a first creation fail without an answer, then asks for the same wish again with another
 * new id. The ids that `create` was called with show whether the former creation was found,
 * repeated under its old id, or forgotten in favour of a new one.
 */
import { expect, test, vi } from "vitest";
import { RequestError } from "./request-error";
import { UnansweredCreations } from "./unanswered-creations";

test.each([
  { name: "the service has made it", found: () => "made", isListed: false, ids: ["a"] },
  {
    name: "it hasn't",
    found: () => {
      throw new RequestError("There is none", 404);
    },
    isListed: false,
    ids: ["a", "a"],
  },
  { name: "one sees it by now, and wants another one", found: () => "made", isListed: true, ids: ["a", "b"] },
])("what wasn't answered is asked for once more: $name", async ({ found, isListed, ids }) => {
  const creations = new UnansweredCreations();
  const create = vi.fn(async (_id: string) => "made").mockRejectedValueOnce(new TypeError("Failed to fetch"));
  // Being async, it turns a throw from `found` into a rejection, which `make` can catch.
  const find = async () => found();
  const make = (newId: string) => creations.make({ name: "Weather" }, { create, find }, newId);
  await expect(make("a")).rejects.toThrow();
  if (isListed) creations.forget(["a"]);
  expect(await make("b")).toBe("made");
  expect(create.mock.calls).toEqual(ids.map((id) => [id]));
});
