/*
 * Reads one chain of three pages, at once through `fetchAllPages` and step by step through
 * `PagedList`. The long test is one story: each step starts from the list and the `offline` switch
 * that the step before left.
 */
import { expect, test } from "vitest";
import { fetchAllPages } from "./paged-fetch";
import { PagedList } from "./paged-list";

const pages: Record<string, { items: string[]; next?: string }> = {
  first: { items: ["a1", "b1"], next: "second" },
  second: { items: ["b2", "c2"], next: "third" },
  third: { items: ["d3"] },
};

test("reads all pages in order", async () => {
  expect(await fetchAllPages(async (token = "first") => pages[token]!)).toEqual([
    "a1",
    "b1",
    "b2",
    "c2",
    "d3",
  ]);
  // The second answer names "same" again, which ends the reading after two pages.
  expect(await fetchAllPages(async (token) => ({ items: [token], next: "same" }))).toEqual([
    undefined,
    "same",
  ]);
});

test("a page adds what is new; a failure leaves what is there and can be tried again", async () => {
  let offline = false;
  const list = new PagedList({
    fetchPage: async (cursor = "first") => {
      if (offline) throw new Error("offline");
      return pages[cursor]!;
    },
    keyOf: (item: string) => item[0],
  });
  const seen = () => [[...list.items.values()].join(" "), list.$.state$.value];
  // `reload` sets "loading" before it first waits, so `loadMore` returns without a request.
  await Promise.all([list.reload(), list.loadMore()]);
  expect(seen()).toEqual(["a1 b1", { kind: "ready", hasMore: true }]);
  offline = true;
  await list.loadMore();
  expect(seen()).toEqual(["a1 b1", { kind: "ready", hasMore: true, error: new Error("offline") }]);
  offline = false;
  await Promise.all([list.loadMore(), list.loadMore()]);
  await list.loadMore();
  // b2 has the key of b1, which is there already and stays.
  expect(seen()).toEqual(["a1 b1 c2 d3", { kind: "ready", hasMore: false }]);

  const reload = list.reload();
  // Aborts the reload, so its page is dropped when it comes.
  list.clear();
  await reload;
  expect(seen()).toEqual(["", { kind: "ready", hasMore: false }]);
  offline = true;
  await list.reload();
  expect(seen()).toEqual(["", { kind: "failed", error: new Error("offline") }]);
  list.dispose();
});
