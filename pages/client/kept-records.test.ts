/*
 * Checks which copy of a record wins when the database and the storage disagree, and how changes
 * are batched. Instances share one in-memory store and storage, and one has a database that
 * rejects every write. A spy counts the writes that reach the store.
 */
import { expect, test, vi } from "vitest";
import { MemoryStorage } from "#/base/memory-storage";
import { KeptRecords } from "./kept-records";
import { createMemoryStore, type KeyValueStore } from "./key-value-store";

test("what the database refuses is in the storage, and counts more than what it has, until it takes it again", async () => {
  vi.spyOn(console, "warn").mockReturnValue();
  // The clock stands still, so "old" and "new" carry the same time; the stable sort keeps the
  // storage's entry last, and it wins the tie.
  vi.useFakeTimers({ toFake: ["Date"] });
  const storage = new MemoryStorage();
  const database = createMemoryStore<unknown>();
  const refuse = async () => Promise.reject(new Error("The disk is full"));
  const full: KeyValueStore<unknown> = { ...database, change: refuse, update: refuse };
  const working = new KeptRecords({ database, storage });
  const refused = new KeptRecords({ database: full, storage });
  const textsOf = async (kept: KeptRecords) => [...(await kept.read("note")).values()];
  const write = (kept: KeptRecords, text: string) => kept.change({ entering: [["note", text]] });

  expect(await write(working, "old")).toBe(true);
  expect(await write(refused, "new")).toBe(false);
  expect([await textsOf(working), await textsOf(refused)]).toEqual([["new"], ["new"]]);
  // The refusing database never runs the step, so it runs on the storage's records alone.
  await refused.update("note", () => ({ entering: [["note", "changed"]] }));
  expect(await textsOf(working)).toEqual(["changed"]);

  const former = [...storage.texts];
  // One millisecond more makes the database's record newer than the copy in `former`.
  vi.setSystemTime(Date.now() + 1);
  await write(working, "newest");
  expect([await textsOf(working), storage.length]).toEqual([["newest"], 0]);
  // What leaves the storage may still be there after a crash.
  expect(await textsOf(new KeptRecords({ database, storage: new MemoryStorage(former) }))).toEqual([
    "newest",
  ]);
});

test("what changes in one go is written in one, and in its order with what is changed after a look", async () => {
  const database = createMemoryStore<unknown>();
  const change = vi.spyOn(database, "change");
  const kept = new KeptRecords({ database, storage: new MemoryStorage() });
  const write = (text: string) => kept.change({ entering: [["a", text]] });
  const texts: unknown[] = [];
  const look = () =>
    kept.update("a", (records) => {
      texts.push(records.get("a"));
      return {};
    });
  // The first look ends the batch in which "2" replaced the removal, so "3" begins a second write.
  await Promise.all([write("1"), kept.change({ leaving: ["a"] }), write("2"), look(), write("3"), look()]);
  expect([texts, change.mock.calls.length]).toEqual([["2", "3"], 2]);
});
