import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { DisposableBag } from "#/base/lifetime";
import { MemoryStorage } from "#/base/memory-storage";
import { KeptRecords } from "#/pages/client/kept-records";
import { createMemoryStore } from "#/pages/client/key-value-store";
import { FaultyCloud } from "./faulty-cloud";
import { ProjectsService } from "./projects-service";
import { type UntakenChange, UntakenChanges } from "./untaken-changes";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const change: UntakenChange = { path: "/a", text: "ours", before: "old" };

const keptIn = (records: Map<string, unknown>) => new KeptRecords({ database: createMemoryStore(records) });

test.each<[string, Partial<UntakenChange>, cloudText: string, expected: string | undefined]>([
  ["what never left goes out", {}, "old", "ours"],
  ["a removal goes out too", { text: null }, "old", undefined],
  ["of a file changed on both sides, the page's text stays", {}, "theirs", "ours"],
  ["what was on its way and got lost goes out", { sent: "ours" }, "old", "ours"],
  [
    "what others have made of a text that had arrived stays",
    { sent: "ours" },
    "ours and theirs",
    "ours and theirs",
  ],
])(
  "after the program has ended, %s, though nobody opens the project",
  async (_, fields, cloudText, expected) => {
    const records = new Map<string, unknown>();
    const kept = keptIn(records);
    await new UntakenChanges("ann", "project", { kept, windowId: "ended" }).keep({ ...change, ...fields });
    const { call, files } = new FaultyCloud({ "/a": cloudText });
    const others = new ProjectsService("bob", { call, kept });
    const projects = new ProjectsService("ann", { call, kept });
    await vi.advanceTimersByTimeAsync(5000);
    expect([files.get("/a"), records.size]).toEqual([expected, 0]);
    for (const each of [others, projects]) each.dispose();
  },
);

test("what the cloud has refused counts as never taken when the program ends", async () => {
  const records = new Map<string, unknown>();
  const cloud = new FaultyCloud({ "/a": "old" });
  const first = new ProjectsService("ann", { call: cloud.call, kept: keptIn(records) });
  const bag = new DisposableBag();
  const project = await first.openFiles("project", bag);
  cloud.faults = { ...cloud.faults, refuse: 1 };
  project.write("/a", "ours");
  await expect(project.saves.flush()).rejects.toThrow("500");
  const left = new Map(records);
  bag.dispose();
  first.dispose();
  await vi.advanceTimersByTimeAsync(100);

  cloud.edit("/a", "theirs");
  cloud.faults = { ...cloud.faults, refuse: 0 };
  const second = new ProjectsService("ann", { call: cloud.call, kept: keptIn(left) });
  await vi.advanceTimersByTimeAsync(5000);
  expect(cloud.files.get("/a")).toBe("ours");
  second.dispose();
});

test("a window leaves to another what that one is still about to send, and answers for what ended ones have left", async () => {
  const records = new Map<string, unknown>();
  const live = new Set(["first", "second"]);
  const open = (windowId: string) =>
    new UntakenChanges("ann", "project", { kept: keptIn(records), windowId, openWindows: async () => live });
  void open("first").keep(change);
  await vi.advanceTimersByTimeAsync(1);
  void open("second").keep({ ...change, text: "newer" });
  expect(await open("third").take()).toEqual([]);
  live.clear();
  const third = open("third");
  expect(await third.take()).toMatchObject([{ text: "ours" }, { text: "newer" }]);
  live.add("third");
  expect([await third.take(), await open("fourth").take()]).toEqual([[], []]);
  live.clear();
  expect(await open("fourth").take()).toHaveLength(2); // the third may have ended before it was done
  void third.keep({ ...change, text: "joined" });
  expect(await open("fourth").take()).toMatchObject([{ text: "joined" }]);
});

test("what an earlier version has left in the browser's storage goes out too", async () => {
  const text = JSON.stringify({ ...change, isSent: false, changedAt: 1 });
  const storage = new MemoryStorage([["zavik-project-untaken:ann:project:ended:/a", text]]);
  const kept = new KeptRecords({ database: createMemoryStore(), storage });
  const { call, files } = new FaultyCloud({ "/a": "old" });
  const projects = new ProjectsService("ann", { call, kept });
  await vi.advanceTimersByTimeAsync(5000);
  expect([files.get("/a"), storage.length]).toEqual(["ours", 0]);
  projects.dispose();
});
