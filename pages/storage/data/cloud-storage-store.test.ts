/*
 * Runs the store with real upload and move managers on a storage kept in memory, and checks both
 * what the storage holds and what the list shows. Most of the trouble is staged by replacing one
 * storage method: it does its work and then fails, waits until the test lets it go on, or changes
 * files as another user would. `openStore` builds all of this for one test and sets `close`, which
 * runs after it. Actions work on the selection, so a test waits for the list, then chooses, then
 * acts.
 */
import { afterEach, expect, test, vi } from "vitest";
import { ConnectionError } from "#/pages/client/connection-error";
import { RequestError } from "#/pages/client/request-error";
import { CloudStorageStore } from "./cloud-storage-store";
import { EntryMoves } from "./entry-moves";
import { thisMachine } from "./machine";
import { MemoryStorage } from "./memory-storage";
import { UploadManager } from "./upload-manager";

let close: () => void;
afterEach(() => close());

function openStore(texts: Readonly<Record<string, string>> = {}) {
  vi.spyOn(console, "warn").mockImplementation(() => {});
  const storage = new MemoryStorage(texts);
  let reconnect = () => {};
  const machine = {
    ...thisMachine(),
    // An upload that lost its connection waits on this promise, so the test decides when the
    // network is back.
    reconnect: () => new Promise<void>((resolve) => (reconnect = resolve)),
  };
  const uploadManager = new UploadManager(storage, "ann", machine);
  const moves = new EntryMoves(storage, "ann", machine);
  const store = new CloudStorageStore({ storage, uploadManager, moves });
  // The store goes first, since it listens to the other two.
  close = () => {
    store.dispose();
    moves.dispose();
    uploadManager.dispose();
  };
  const shown = () => store.$.files$.peek().map(({ fileName }) => fileName);
  // Names that aren't listed yet are silently left out, which is why tests poll `shown` before
  // they choose.
  const choose = (...names: readonly string[]) =>
    store.selectedFileMap.replace(
      store.$.files$
        .peek()
        .filter(({ fileName }) => names.includes(fileName))
        .map((entry) => [entry.key, entry]),
    );
  // `reconnect` is wrapped because the variable gets a new function each time the machine starts
  // to wait; handing over its present value would keep the empty one.
  return { storage, store, uploadManager, shown, choose, reconnect: () => reconnect() };
}

/**
 * Sorted, so that a test doesn't depend on which upload ends first.
 */
const uploadsOf = ({ uploads }: UploadManager) =>
  [...uploads.values()].map(({ state }) => state.kind).toSorted();
const file = (name: string) => new File([name], name);

test("every upload keeps the free name that it got, also when the answer to it was lost", async () => {
  const { storage, store, uploadManager, shown, reconnect } = openStore({ "/a.txt": "old" });
  const upload = storage.upload.bind(storage);
  // The file arrives, but the caller hears of a cut connection. A retry that took a fresh name
  // would leave a second copy.
  vi.spyOn(storage, "upload").mockImplementationOnce(async (...args) => {
    await upload(...args);
    throw new ConnectionError("cut off");
  });
  const done = ["done", "done", "done", "done"];
  store.uploadFiles([file("a.txt"), file("a.txt"), file(".env"), file("b.tar.gz"), file("b.tar.gz")]);
  // Four uploads end, and the one whose answer was lost waits for the network.
  await expect.poll(() => uploadsOf(uploadManager)).toEqual([...done, "waiting"]);
  reconnect();
  await expect.poll(() => uploadsOf(uploadManager)).toEqual([...done, "done"]);
  // Six names for one old file and five uploads, so the retry has added none. The number goes
  // before the last extension: "b.tar.gz" gives "b.tar(1).gz".
  const names = [".env", "a(1).txt", "a(2).txt", "a.txt", "b.tar(1).gz", "b.tar.gz"];
  expect([...storage.objects.keys()].toSorted()).toEqual(names.map((name) => `/${name}`));
  expect(shown().toSorted()).toEqual(names);

  store.uploadFiles([file("c.txt")]);
  expect(uploadsOf(uploadManager)).toHaveLength(1); // what is done is no part of what is to be waited for
  await expect.poll(() => uploadsOf(uploadManager)).toEqual(["done"]);
});

async function textsIn({ objects }: MemoryStorage): Promise<Record<string, string>> {
  const texts = [...objects].map(async ([path, text]) => [path, await text.text()] as const);
  return Object.fromEntries(await Promise.all(texts));
}

test("a text gets a name of its own, and is there once when it gets another", async () => {
  const { storage, store, shown } = openStore({ "/idea.txt": "old" });
  await store.createTextFile("idea.txt", "new");
  // "idea.txt" is taken, and so is "idea(1).txt", by the text itself; the next free name is
  // "idea(2).txt".
  expect(await store.updateTextFile("/idea(1).txt", "idea.txt", "newer")).toBe("/idea(2).txt");
  // With its own name the text is written in place and gets no further number.
  expect(await store.updateTextFile("/idea(2).txt", "idea(2).txt", "newest")).toBe("/idea(2).txt");
  expect(await textsIn(storage)).toEqual({ "/idea.txt": "old", "/idea(2).txt": "newest" });
  await expect.poll(shown).toEqual(["idea.txt", "idea(2).txt"]);

  await expect(store.createTextFile("../idea.txt", "")).rejects.toThrow();
  storage.isFull = true;
  expect(await store.createTextFile("more.txt", "")).toBe(false);
});

test("of an upload that is given up nothing stays, and its name is free again", async () => {
  const { storage, store, uploadManager } = openStore();
  let end = () => {};
  const upload = storage.upload.bind(storage);
  // The file is already stored while its upload still counts as running, the moment at which
  // giving up has something to remove.
  vi.spyOn(storage, "upload").mockImplementationOnce(async (...args) => {
    await upload(...args);
    await new Promise<void>((resolve) => (end = resolve));
  });
  store.uploadFiles([file("a.txt")]);
  await expect.poll(() => storage.objects.has("/a.txt")).toBe(true);
  // Not awaited, because the held upload goes on only with `end()` below.
  void uploadManager.clearAll();
  end();
  await expect.poll(() => storage.objects.size).toBe(0);
  store.uploadFiles([file("a.txt")]);
  await expect.poll(() => [...storage.objects.keys()]).toEqual(["/a.txt"]);
  expect(uploadManager.uploads.size).toBe(1);
});

test("a folder keeps its name, and all that it holds, when it can't be renamed as a whole", async () => {
  const { storage, store, shown, choose } = openStore({
    "/old/": "",
    "/old/1": "",
    "/old/in/2": "",
    "/new": "",
  });
  await expect.poll(shown).toEqual(["old", "new"]);
  const before = [...storage.objects.keys()];
  choose("old");
  const copy = storage.copy.bind(storage);
  // One refused copy deep in the folder is enough to fail the whole rename.
  const copying = vi.spyOn(storage, "copy").mockImplementation(async (from, to) => {
    if (from === "/old/in/2") throw new RequestError("refused", 403);
    await copy(from, to);
  });
  await expect(store.renameSelectedFile("next")).rejects.toThrow("refused");
  // Even the order of the keys is as before, and nothing is left under "/next/".
  expect([...storage.objects.keys()]).toEqual(before);

  copying.mockImplementation(copy);
  // No `choose` is needed: after the failure the store has chosen the folder again.
  await store.renameSelectedFile("next");
  expect([...storage.objects.keys()].toSorted()).toEqual(["/new", "/next/", "/next/1", "/next/in/2"]);
  expect(shown().toSorted()).toEqual(["new", "next"]);
  // Empty or blank names, separators and the two dot names are refused by the name check, before
  // the storage is asked.
  for (const name of ["", " ", "a/b", "a\\b", ".", ".."]) {
    await expect(store.renameSelectedFile(name)).rejects.toThrow(/File name/);
  }
});

test("what others do in a folder while it gets another name isn't lost", async () => {
  const { storage, store, shown, choose } = openStore({ "/old/a": "a", "/old/b": "b", "/old/c": "c" });
  await expect.poll(shown).toEqual(["old"]);
  const copy = storage.copy.bind(storage);
  // After the first copy somebody else changes one file, adds one, deletes one and takes a name in
  // the target folder.
  vi.spyOn(storage, "copy").mockImplementationOnce(async (...args) => {
    await copy(...args);
    await storage.put("/old/a", new Blob(["newer a"]));
    await storage.put("/old/late", new Blob(["late"]));
    await storage.put("/new/b", new Blob(["b of somebody else"]));
    await storage.delete(["/old/c"]);
  });
  choose("old");
  await store.renameSelectedFile("new");
  // The newer text wins, the late file comes along, and the stranger's "b" stays while the moved
  // one becomes "b(1)". `toMatchObject` leaves open whether there are other files.
  expect(await textsIn(storage)).toMatchObject({
    "/new/a": "newer a",
    "/new/late": "late",
    "/new/b": "b of somebody else",
    "/new/b(1)": "b",
  });
  expect(shown()).toEqual(["new"]);
});

test("whoever turns to another file while a folder gets its name stays with it, and deletes that one", async () => {
  const { storage, store, shown, choose } = openStore({ "/old/1": "", "/b": "" });
  await expect.poll(shown).toEqual(["old", "b"]);
  choose("old");
  store.startRename();
  let end = () => {};
  const copy = storage.copy.bind(storage);
  const copying = vi.spyOn(storage, "copy").mockImplementation(async (from, to) => {
    await new Promise<void>((resolve) => (end = resolve));
    await copy(from, to);
  });
  const renamed = store.renameSelectedFile("next");
  // Goes on only once the copy hangs, so that the user turns away in the middle of the rename.
  await expect.poll(() => copying.mock.calls.length).toBe(1);
  choose("b");
  store.startRename();
  end();
  await renamed;
  // The finished rename must neither close the editor of the other file nor take its selection
  // away, or the delete below would hit the renamed folder.
  expect(store.$.editorMode$.peek()?.file.fileName).toBe("b");
  await store.deleteSelectedFiles();
  expect([...storage.objects.keys()]).toEqual(["/next/1"]);
});

test("what the storage refuses to delete stays in the list", async () => {
  const { storage, store, shown, choose } = openStore({
    "/a": "",
    "/b": "",
    "/b.txt": "",
    "/c/1": "",
    "/c/2": "",
    "/d/1": "",
  });
  await expect.poll(shown).toEqual(["c", "d", "a", "b", "b.txt"]);
  // One file, one whose name begins like that of another file, and one of two files in a folder.
  storage.locked.add("/a").add("/b.txt").add("/c/2");
  choose("a", "b", "b.txt", "c", "d");
  await expect(store.deleteSelectedFiles()).rejects.toThrow("3 objects");
  // "c" stays because "/c/2" is still in it, while "b" goes although the kept "/b.txt" begins with
  // the same letters.
  expect(shown()).toEqual(["c", "a", "b.txt"]);
  expect([...store.selectedFileMap.keys()]).toEqual(["/c/", "/a", "/b.txt"]);
});

test("the list tells what is there when the answer to a change was lost, and what comes into its folder", async () => {
  const { storage, store, shown, choose } = openStore({ "/a": "", "/b": "", "/to/x": "" });
  await expect.poll(shown).toEqual(["to", "a", "b"]);
  const remove = storage.delete.bind(storage);
  // The storage has deleted the file, but the store gets only the error and must ask again what is
  // there.
  vi.spyOn(storage, "delete").mockImplementationOnce(async (paths) => {
    await remove(paths);
    throw new ConnectionError("cut off");
  });
  choose("a");
  await expect(store.deleteSelectedFiles()).rejects.toThrow("cut off");
  // Polled, since the failed delete starts the new listing without waiting for it.
  await expect.poll(shown).toEqual(["to", "b"]);
  await expect.poll(() => store.selectedFileMap.size).toBe(0);

  choose("b");
  // The move is under way when its target folder is opened, so the list may have been read before
  // the file came.
  const moved = store.move("/to/");
  await store.enterDirectory("/to/");
  await moved;
  expect(shown().toSorted()).toEqual(["b", "x"]);
});

test("a list shows its own folder only, and what has changed since it was asked for", async () => {
  const { storage, store, shown, choose } = openStore({ "/a": "", "/b": "", "/folder/x": "" });
  await expect.poll(shown).toEqual(["folder", "a", "b"]);
  const list = storage.list.bind(storage);
  const answers: (() => void)[] = [];
  // The page is read at once and held back afterwards, so that its content is old when it arrives.
  // Only flat listings, those that fill the view, are held.
  vi.spyOn(storage, "list").mockImplementation(async (query) => {
    const page = await list(query);
    if (query.isFlat) await new Promise<void>((resolve) => answers.push(resolve));
    return page;
  });
  const refreshed = store.refreshDirectory();
  await expect.poll(() => answers.length).toBe(1);
  choose("a");
  await store.deleteSelectedFiles();
  store.uploadFiles([file("c")]);
  await expect.poll(shown).toEqual(["folder", "b", "c"]);
  answers[0]!();
  await refreshed;
  // The old page still has "a" and lacks "c"; changes made since the request outweigh it.
  expect(shown()).toEqual(["folder", "b", "c"]);

  void store.refreshDirectory();
  const entered = store.enterDirectory("/folder/");
  expect(shown()).toEqual([]);
  await expect.poll(() => answers.length).toBe(3);
  // The folder's answer comes first and the top folder's, asked for earlier, after it; the late
  // one must not replace what is shown.
  answers[2]!();
  await entered;
  answers[1]!();
  await Promise.resolve();
  expect(shown()).toEqual(["x"]);
});
