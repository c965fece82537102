import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { DisposableBag } from "#/base/lifetime";
import { MemoryStorage } from "#/base/memory-storage";
import { FaultyCloud } from "./faulty-cloud";
import { ProjectsService } from "./projects-service";
import { type UntakenChange, UntakenChanges } from "./untaken-changes";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const change: UntakenChange = { path: "/a", text: "ours", before: "old", isSent: false };

test.each<[string, Partial<UntakenChange>, cloudText: string, expected: string | undefined]>([
  ["what never left goes out", {}, "old", "ours"],
  ["a removal goes out too", { text: null }, "old", undefined],
  ["of a file changed on both sides, the page's text stays", {}, "theirs", "ours"],
  ["what was on its way and got lost goes out", { isSent: true }, "old", "ours"],
  [
    "what others have made of a text that had arrived stays",
    { isSent: true },
    "ours and theirs",
    "ours and theirs",
  ],
])(
  "after the program has ended, %s, though nobody opens the project",
  async (_, fields, cloudText, expected) => {
    const storage = new MemoryStorage();
    new UntakenChanges("ann", "project", { storage, windowId: "ended" }).keep({ ...change, ...fields });
    const { call, files } = new FaultyCloud({ "/a": cloudText });
    const others = new ProjectsService("bob", { call, storage });
    const projects = new ProjectsService("ann", { call, storage });
    await vi.advanceTimersByTimeAsync(5000);
    expect([files.get("/a"), storage.length]).toEqual([expected, 0]);
    for (const each of [others, projects]) each.dispose();
  },
);

test("what the cloud has refused counts as never taken when the program ends", async () => {
  const storage = new MemoryStorage();
  const cloud = new FaultyCloud({ "/a": "old" });
  const first = new ProjectsService("ann", { call: cloud.call, storage });
  const bag = new DisposableBag();
  const project = await first.openFiles("project", bag);
  cloud.faults = { ...cloud.faults, refuse: 1 };
  project.write("/a", "ours");
  await expect(project.saves.flush()).rejects.toThrow("500");
  const left = new MemoryStorage(storage.texts);
  bag.dispose();
  first.dispose();
  await vi.advanceTimersByTimeAsync(100);

  cloud.edit("/a", "theirs");
  cloud.faults = { ...cloud.faults, refuse: 0 };
  const second = new ProjectsService("ann", { call: cloud.call, storage: left });
  await vi.advanceTimersByTimeAsync(5000);
  expect(cloud.files.get("/a")).toBe("ours");
  second.dispose();
});

test("a window leaves to another what that one is still about to send, and takes the newest of those that have ended", async () => {
  const storage = new MemoryStorage();
  const live = new Set(["first", "second"]);
  const open = (windowId: string) =>
    new UntakenChanges("ann", "project", { storage, windowId, openWindows: async () => live });
  open("first").keep(change);
  await vi.advanceTimersByTimeAsync(1);
  open("second").keep({ ...change, text: "newer" });
  expect(await open("third").take()).toEqual([]);
  live.clear();
  expect(await open("third").take()).toMatchObject([{ text: "newer" }]);
  expect(storage.length).toBe(0);
});
