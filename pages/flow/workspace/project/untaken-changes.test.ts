/*
 * Plays through what becomes of changes that a page left behind when it ended before the cloud had
 * them. Records reach a store in memory either directly through UntakenChanges.keep or through a
 * project whose saves the cloud refuses. A new ProjectsService on the same records then has to
 * send them, merged with what others did meanwhile. The records are plain Maps, so a test can
 * count them, or copy them at the moment the program is meant to end.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { DisposableBag } from "#/base/lifetime";
import { MemoryStorage } from "#/base/memory-storage";
import { KeptRecords } from "#/pages/client/kept-records";
import { createMemoryStore } from "#/pages/client/key-value-store";
import { workspacePath } from "#/pages/client/workspace-paths";
import { FaultyCloud } from "./faulty-cloud";
import { ProjectsService } from "./projects-service";
import { type UntakenChange, UntakenChanges } from "./untaken-changes";

// Besides the timers this holds Date still, from which changedAt comes, so time passes only where
// a test advances it.
beforeEach(() => void vi.useFakeTimers());

const change: UntakenChange = { path: "/a", text: "tea\nmilk\n", before: "tea\n" };

/**
 * What is kept lands in the given map itself. Two calls with one map act like two pages that share
 * the browser's store.
 */
const keptIn = (records: Map<string, unknown>) => new KeptRecords({ database: createMemoryStore(records) });

// The fields of a row replace those of `change`. `expected` is the cloud's text at the end,
// undefined for a file that is gone, and `lost` lists our pieces that gave way. In the last row
// the cloud already holds the sent "milk", so only "ice" may be added: merging from `before`
// instead could bring "milk" twice.
test.each<[string, Partial<UntakenChange>, cloudText: string, expected: string | undefined, lost?: string[]]>(
  [
    ["what never left goes out", {}, "tea\n", "tea\nmilk\n"],
    ["a removal goes out too", { text: null }, "tea\n", undefined],
    ["what others have changed elsewhere in the file stays", {}, "cup\ntea\n", "cup\ntea\nmilk\n"],
    [
      "what others have changed at the same place stays, and ours can be copied",
      { text: "milk\n" },
      "rum\n",
      "rum\n",
      ["milk"],
    ],
    ["what was on its way and got lost goes out", { sent: "tea\nmilk\n" }, "tea\n", "tea\nmilk\n"],
    [
      "what was on its way and arrived isn't sent again",
      { sent: "tea\nmilk\n", text: "tea\nmilk\nice\n" },
      "tea\nmilk\n",
      "tea\nmilk\nice\n",
    ],
  ],
)(
  "after the program has ended, %s, though nobody opens the project",
  async (_, fields, cloudText, expected, lost = []) => {
    const records = new Map<string, unknown>();
    const kept = keptIn(records);
    // No open window is called "ended", so its record counts as left behind and may be taken over.
    await new UntakenChanges("ann", "project", { kept, windowId: "ended" }).keep([{ ...change, ...fields }]);
    const { call, files } = new FaultyCloud({ "/a": cloudText });
    // Reads the same store, but record keys begin with the user's id, so Ann's changes don't turn
    // up under Bob's prefix.
    const others = new ProjectsService("bob", { call, kept });
    const projects = new ProjectsService("ann", { call, kept });
    await vi.advanceTimersByTimeAsync(5000);
    // A change that went out completely leaves no record. One that gave way stays on record until
    // somebody has heard of it, hence one record for each lost piece.
    expect([files.get("/a"), records.size]).toEqual([expected, lost.length]);
    // Whoever opens the project next hears of it.
    const bag = new DisposableBag();
    const { gaveWay$ } = await projects.openFiles("project", bag);
    expect(gaveWay$.peek().map(({ value }) => value?.trim())).toEqual(lost);
    bag.dispose();
    await vi.advanceTimersByTimeAsync(100);
    for (const each of [others, projects]) each.dispose();
  },
);

test("what the cloud has refused counts as never taken when the program ends", async () => {
  const records = new Map<string, unknown>();
  const cloud = new FaultyCloud({ "/a": "tea\n" });
  const first = new ProjectsService("ann", { call: cloud.call, kept: keptIn(records) });
  const bag = new DisposableBag();
  const project = await first.openFiles("project", bag);
  cloud.faults.refuse = 1;
  project.write("/a", "tea\nmilk\n");
  await expect(project.saves.flush()).rejects.toThrow("500");
  // Copied before anything is disposed, since closing may still write to `records`. The copy is
  // what a program killed at this moment would leave.
  const left = new Map(records);
  bag.dispose();
  first.dispose();
  await vi.advanceTimersByTimeAsync(100);

  // Puts a line above ours while nobody has the project open. Merged from the common "tea", the
  // result has "cup" before it and "milk" after it.
  cloud.edit("/a", "cup\ntea\n");
  cloud.faults.refuse = 0;
  const second = new ProjectsService("ann", { call: cloud.call, kept: keptIn(left) });
  await vi.advanceTimersByTimeAsync(5000);
  expect(cloud.files.get("/a")).toBe("cup\ntea\nmilk\n");
  second.dispose();
});

test("a block that was renamed before the program ended takes along what others have laid out in it since", async () => {
  const records = new Map<string, unknown>();
  const pathOf = (name: string, file: string) => workspacePath("subflows", name, file);
  const [manifest, layout] = ["subflow.zv.yaml", ".subflow.ui.zv.json"];
  // The rename is kept as a removal and a new file with the same text. Both are in one call and
  // under one window, so they are taken over together and can be recognised as a pair.
  await new UntakenChanges("ann", "project", { kept: keptIn(records), windowId: "ended" }).keep([
    { path: pathOf("pot", manifest), text: null, before: "title: Pot\n" },
    { path: pathOf("jug", manifest), text: "title: Pot\n", before: null },
  ]);
  // The spaces matter: parsing this and writing it again with plain JSON.stringify would drop
  // them, so the comparison below also shows that the file moved untouched.
  const look = '{"nodes": {"cup": {"rfNode": {"position": {"x": 5, "y": 6}}}}}';
  const cloud = new FaultyCloud({ [pathOf("pot", manifest)]: "title: Pot\n", [pathOf("pot", layout)]: look });
  const projects = new ProjectsService("ann", { call: cloud.call, kept: keptIn(records) });
  await vi.advanceTimersByTimeAsync(5000);
  // Compares all files at once, so a layout left behind under "pot" would fail as well.
  expect(Object.fromEntries(cloud.files)).toEqual({
    [pathOf("jug", manifest)]: "title: Pot\n",
    [pathOf("jug", layout)]: look,
  });
  projects.dispose();
});

test("what stands beside changed blocks is kept once for all, and each change follows its block to a new name", async () => {
  const records = new Map<string, unknown>();
  const pathOf = (name: string) => workspacePath("subflows", name, "subflow.zv.yaml");
  // Each text holds its block's name twice, so the three differ from one another and a renamed
  // block can be matched with its own earlier text.
  const textOf = (name: string) =>
    `title: ${name}\ndescription: Holds the ${name} that stands on its shelf\n`;
  const names = ["cup", "jug", "pot"];
  const cloud = new FaultyCloud(Object.fromEntries(names.map((name) => [pathOf(name), textOf(name)])));
  const first = new ProjectsService("ann", { call: cloud.call, kept: keptIn(records) });
  const bag = new DisposableBag();
  const project = await first.openFiles("project", bag);
  cloud.faults.refuse = 1;
  project.change(new Map(names.map((name) => [pathOf(name), `${textOf(name)}icon: ${name}\n`])));
  await expect(project.saves.flush()).rejects.toThrow("500");
  const left = new Map(records);
  // Splitting at the list gives one part more than it has occurrences: two parts mean it was
  // stored once, while a copy in each of the three records would give four.
  expect(JSON.stringify([...left.values()]).split(JSON.stringify(names))).toHaveLength(2);
  bag.dispose();
  first.dispose();
  await vi.advanceTimersByTimeAsync(100);

  // Others rename all three blocks, without the icon lines that were refused. The "my-" names
  // aren't among those kept in `beside`, which marks them as new or renamed.
  for (const name of names) {
    cloud.edit(pathOf(name), null);
    cloud.edit(pathOf(`my-${name}`), textOf(name));
  }
  cloud.faults.refuse = 0;
  const second = new ProjectsService("ann", { call: cloud.call, kept: keptIn(left) });
  await vi.advanceTimersByTimeAsync(5000);
  expect(Object.fromEntries(cloud.files)).toEqual(
    Object.fromEntries(names.map((name) => [pathOf(`my-${name}`), `${textOf(name)}icon: ${name}\n`])),
  );
  second.dispose();
});

test("a window leaves to another what that one is still about to send, and takes over from ended ones in one step", async () => {
  const records = new Map<string, unknown>();
  // Every UntakenChanges below gets this very set as its open windows, so changing it opens or
  // ends windows for all of them.
  const live = new Set(["first", "second"]);
  const open = (windowId: string) =>
    new UntakenChanges("ann", "project", { kept: keptIn(records), windowId, openWindows: async () => live });
  // Collects the texts of each call separately, so the result shows both the grouping by window
  // and its order. With no answer given, what is taken leaves the store for good.
  const take = async (untaken: UntakenChanges, answer: readonly UntakenChange[] = []) => {
    const taken: (string | null)[][] = [];
    await untaken.take((changes) => {
      taken.push(changes.map(({ text }) => text));
      return answer;
    });
    return taken;
  };
  void open("first").keep([change, { ...change, path: "/b" }]);
  // Gives the second window a later changedAt. Without this step both times would be equal, and
  // "oldest first" would rest on the order in which the records are read.
  await vi.advanceTimersByTimeAsync(1);
  void open("second").keep([{ ...change, text: "newer" }]);
  expect(await take(open("third"))).toEqual([]);
  live.clear();
  const third = open("third");
  const joined = { ...change, text: "joined" };
  // The callback runs once for each ended window and answers `joined` both times, but only the
  // last answer is kept. That one record, now under "third", replaces the three taken.
  expect(await take(third, [joined])).toEqual([[change.text, change.text], ["newer"]]);
  live.add("third");
  // "third" has kept something itself, so it no longer takes records under its own name for
  // leftovers, and "fourth" sees that "third" is open.
  expect([await take(third), await take(open("fourth"))]).toEqual([[], []]);
  live.clear();
  expect(await take(open("fourth"))).toEqual([["joined"]]);
  expect(records.size).toBe(0);
});

test("what an earlier version has left in the browser's storage goes out too", async () => {
  const text = JSON.stringify({ ...change, isSent: false, changedAt: 1 });
  // The key has the same form as today's: user, project, window and path. The value is JSON text
  // with `isSent` in place of `sent`, and false there means that nothing was on its way.
  const storage = new MemoryStorage([["zavik-project-untaken:ann:project:ended:/a", text]]);
  const kept = new KeptRecords({ database: createMemoryStore(), storage });
  const { call, files } = new FaultyCloud({ "/a": "tea\n" });
  const projects = new ProjectsService("ann", { call, kept });
  await vi.advanceTimersByTimeAsync(5000);
  // The old entry has to leave the storage too, or it would be found again at the next start.
  expect([files.get("/a"), storage.length]).toEqual([change.text, 0]);
  projects.dispose();
});
