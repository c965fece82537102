/*
 * Runs real services against an in-memory cloud, to test what happens when lists, saves, other
 * windows and restarts cross each other. Services opened from one openService share its cloud,
 * cache, kept changes and set of open windows, so a second one stands for another window or a
 * later start of the program. A test can hold back the answer to a named call and change things
 * meanwhile. What was sent and what the cloud holds at the end are checked beside what the service
 * shows.
 */
import { afterEach, expect, test } from "vitest";
import { cell } from "#/base/cell";
import { generateUuid } from "#/base/uuid";
import type { CallProcedure } from "#/pages/client/call-procedure";
import { KeptRecords } from "#/pages/client/kept-records";
import { createMemoryStore } from "#/pages/client/key-value-store";
import { AppletCache } from "./applet-cache";
import type { AppletData } from "./applet-data";
import { AppletService } from "./applet-service";
import { UntakenApplets } from "./untaken-applets";

const services: AppletService[] = [];
// The splice empties the array while handing over its services, so none is disposed of again after
// the next test.
afterEach(() => services.splice(0).forEach((service) => service.dispose()));

const data = (id: string, more: Partial<AppletData> = {}): AppletData => {
  return { id, packageId: "studio-1.0.0", blockName: "resize", createdAt: 1, ...more };
};

/** A service of which the test can hold back the next answer. */
function openService(stored: AppletData[]) {
  const cloud = new Map(stored.map((applet) => [applet.id, applet]));
  const sent: AppletData[] = [];
  const holds = new Map<string, Promise<unknown>>();
  const call = (async (
    name: string,
    input: { appletId: string; data: AppletData; updates: { data: AppletData } },
  ) => {
    // The list is copied before the wait, so a held answer is as old as its question: a later save
    // or delete isn't in it.
    const listed = [...cloud.values()].map((each) => ({ appletId: each.id, data: each }));
    const held = holds.get(name);
    // A hold serves one call. It is removed before the wait, so a second call of the same name
    // goes straight through.
    holds.delete(name);
    await held;
    if (name === "listApplets") return listed;
    if (name === "getApplet") return { appletId: input.appletId, data: cloud.get(input.appletId) };
    if (name === "deleteApplet") return cloud.delete(input.appletId);
    // Only createApplet and updateApplet are left here: the first sends data, the second wraps it
    // in updates.
    const changed = input.data ?? input.updates.data;
    sent.push(changed);
    cloud.set(changed.id, changed);
    return {};
  }) as unknown as CallProcedure;
  const cache = createMemoryStore<AppletData & { userId: string }>();
  const kept = new KeptRecords({ database: createMemoryStore() });
  const windows = new Set<string>();
  const open = (userId = "alex") => {
    // Each opening is a window of its own, and counts as open until a test clears the set.
    const windowId = generateUuid();
    windows.add(windowId);
    const service = new AppletService({
      userId,
      lang$: cell("en"),
      call,
      latestTasksOf: async () => new Map(),
      cache: new AppletCache(userId, cache),
      untaken: new UntakenApplets(userId, { kept, windowId, openWindows: async () => windows }),
      findBlock: async () => undefined,
      prepareInputs: async (_, inputs) => inputs,
    });
    services.push(service);
    return service;
  };
  // A promise runs its executor at once, so both functions are set before they are returned.
  // Rejecting makes the held call fail before it has changed the cloud.
  const hold = (name: string) => {
    let resolve!: () => void;
    let reject!: (error: Error) => void;
    const held = new Promise<void>((...ends) => ([resolve, reject] = ends));
    holds.set(name, held);
    return { resolve, reject };
  };
  return { open, hold, sent, cloud, windows };
}

const titles = (service: AppletService) => service.$.applets$.peek().map(({ $ }) => $.data$.peek().title);
const appletOf = (service: AppletService, id: string) =>
  service.$.applets$.peek().find((each) => each.id === id)!;

test("a list that was asked for earlier brings back nothing that was changed, added or deleted since", async () => {
  const { open, hold } = openService(["a", "b", "c"].map((id) => data(id, { title: id })));
  const first = open();
  await first.load();
  const service = open();
  const list = hold("listApplets");
  const loading = service.load();
  await expect.poll(() => titles(service)).toEqual(["a", "b", "c"]); // from this machine
  // From here on the held list is out of date: it still has the old title of "a", still has "b",
  // and lacks "d".
  appletOf(service, "a").change({ title: "New" });
  await appletOf(service, "a").saves.flush();
  await service.delete("b");
  await service.add(data("d", { title: "Added", createdAt: 2 }));
  // This save is still under way when the list arrives, so the service hasn't noted the change
  // yet. What keeps the new title is that the store takes nothing while its save queue isn't
  // clean.
  const saving = hold("updateApplet");
  appletOf(service, "c").change({ title: "On its way" });
  const saved = appletOf(service, "c").saves.flush();
  list.resolve();
  await loading;
  expect(titles(service)).toEqual(["Added", "New", "On its way"]);
  saving.resolve();
  await saved;
});

test("a list that can't be loaded leaves the last one, and another user sees none of it", async () => {
  const { open, hold } = openService([data("a", { title: "Mine" })]);
  await open().load();
  const [again, other] = [open(), open("linxiao")];
  for (const service of [again, other]) {
    // Set anew for each service, since the first load uses up its hold.
    hold("listApplets").reject(new Error("No connection"));
    await service.load();
  }
  expect(again.$.state$.peek().kind).toBe("failed");
  expect([titles(again), titles(other)]).toEqual([["Mine"], []]);
});

test("of quick changes the newest is saved last, and what is to be forgotten is never sent", async () => {
  const { open, hold, sent } = openService([data("a")]);
  const service = open();
  await service.load();
  const applet = appletOf(service, "a");
  // The first save stops at its update, so the changes below are made while it is on its way.
  const saving = hold("updateApplet");
  applet.change({ title: "One" });
  const flushed = applet.saves.flush();
  applet.change({ title: "Two" });
  // The value and the wish to forget it come in the same change. The store strips the value before
  // it shows, keeps or schedules anything.
  applet.change({ presetInputs: { token: "secret", width: 1 }, forgetInputs: ["token"] });
  saving.resolve();
  await flushed;
  await applet.saves.flush();
  expect(sent.at(-1)).toMatchObject({ title: "Two", presetInputs: { width: 1 } });
  // Looks through each record that was sent, not just the last.
  expect(JSON.stringify(sent)).not.toContain("secret");
});

test("windows that change different fields of an applet, or different inputs, keep each other's", async () => {
  const { open, cloud } = openService([data("a", { title: "Old", presetInputs: { text: "", width: 1 } })]);
  const [first, second] = [open(), open()];
  await Promise.all([first.load(), second.load()]);
  appletOf(first, "a").change({ title: "Ours", presetInputs: { text: "Long", width: 1 } });
  await appletOf(first, "a").saves.flush();
  const theirs = appletOf(second, "a");
  // The second window still starts from the old record. It changed the icon and the width from 1
  // to 2, and its empty text equals what it started from, so the title and "Long" of the first
  // window stay.
  theirs.change({ icon: ":a:b:", presetInputs: { text: "", width: 2 } });
  await theirs.saves.flush();
  const joined = data("a", { title: "Ours", icon: ":a:b:", presetInputs: { text: "Long", width: 2 } });
  expect([cloud.get("a"), theirs.$.data$.peek()]).toEqual([joined, joined]);
});

test("what couldn't be saved before the program ended is saved by the next one, on top of what others did", async () => {
  const { open, hold, cloud, windows } = openService([data("a", { title: "Old" })]);
  const first = open();
  await first.load();
  hold("getApplet"); // no answer comes any more
  appletOf(first, "a").change({ title: "Ours" });
  void appletOf(first, "a").saves.flush();
  cloud.set("a", data("a", { title: "Old", icon: ":a:b:" }));
  // With its window gone from the set, the first service counts as ended, and its kept change is
  // free for the next one.
  windows.clear();
  await open().load();
  // The load doesn't wait for the repeated change to be saved, hence the polling.
  await expect.poll(() => cloud.get("a")).toEqual(data("a", { title: "Ours", icon: ":a:b:" }));
});

test("an applet that can't be read isn't gone, and a save deletes nothing that can't be read of another", async () => {
  const { open, cloud } = openService(["a", "b"].map((id) => data(id, { title: id })));
  // Fills the cache while both can be read; the later service gets "b" from there.
  await open().load();
  const odd = { title: { zh: "茶" }, forgetInputs: ["token", 7], more: 1 };
  cloud.set("a", { ...data("a"), ...odd } as unknown as AppletData);
  // Without a package id "b" can't be read. The list then gives one applet for two records,
  // doesn't count as whole, and so removes nothing.
  cloud.set("b", { ...data("b"), packageId: null } as unknown as AppletData);
  const service = open();
  await service.load();
  expect(titles(service)).toEqual([undefined, "b"]);
  appletOf(service, "a").change({ icon: ":a:b:", forgetInputs: ["token", "key"] });
  await appletOf(service, "a").saves.flush();
  // The title, the 7 and the unknown field were hidden from the store, yet come back in the saved
  // record next to the new icon and key.
  expect(cloud.get("a")).toEqual({
    ...data("a", { icon: ":a:b:" }),
    ...odd,
    forgetInputs: ["token", "key", 7],
  });
});
