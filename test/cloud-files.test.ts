import { mkdirSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { temporaryFolder } from "#/cloud/test-cloud";
import type { CloudFiles } from "#/pages/storage/data/cloud-files-of";
import type * as fileLinksModule from "#/pages/storage/data/file-links";
import type * as freeNamesModule from "#/pages/storage/data/free-names";
import { openApp, startTestCloud } from "./open-app";
import { loadPageModule } from "./page-module";

declare const fileLinks: typeof fileLinksModule;
declare const freeNames: typeof freeNamesModule;
declare const __webStore: { readonly cloudFiles: CloudFiles };

test("a folder of 200 files is there as a whole after the connection was cut, and 5,000 files open like ten", async () => {
  const cloud = await startTestCloud();
  await cloud.fault("user-files", { add: ["many/photo #.jpg"], count: 5000 });
  const { page } = await openApp({ cloud, user: "alex" });
  await page.getByRole("button", { name: "Attach" }).click();
  const openFiles = () => page.getByRole("button", { name: "My Cloud Storage" }).click();
  await openFiles();
  const dialog = page.getByRole("dialog");
  const files = dialog.getByRole("grid");
  await files.getByText("many").waitFor();

  const folder = join(temporaryFolder(), "holidays");
  mkdirSync(join(folder, "lake"), { recursive: true });
  writeFileSync(join(folder, "film.mp4"), new Uint8Array(12 * 1024 * 1024)); // goes in parts
  for (let number = 1; number < 200; number++) {
    writeFileSync(join(folder, number <= 20 ? "lake" : "", `photo ${number}.jpg`), `photo ${number}`);
  }
  // Of some files only the answer is lost.
  await cloud.fault("answer", {
    service: "object-store",
    method: "PUT",
    path: "*.jpg",
    times: 2,
    cutAfter: 0,
  });
  await dropFolder(page, folder);
  const uploads = dialog.getByRole("region", { name: "Transmission list" });
  await uploads.getByText(/^[1-9]\d*\/200$/).waitFor();
  // They go on without the list, and the page says so.
  await dialog.getByRole("button", { name: "Cancel" }).last().click();
  await dialog.waitFor({ state: "detached" });
  const mark = page.getByRole("region", { name: "Transmission list" });
  await mark.getByText("/200").waitFor();
  const isCut = page.waitForEvent("requestfailed");
  await page.context().setOffline(true);
  await isCut;
  await page.context().setOffline(false);
  await mark.waitFor({ state: "detached" });
  await openFiles();

  const open = (name: string) => files.getByText(name, { exact: true }).dblclick();
  const countFiles = async () => {
    await files.press("Control+a");
    return dialog.getByText(/items selected/).textContent();
  };
  await open("holidays");
  await files.getByText("12 MB").waitFor();
  await expect.poll(countFiles).toBe("181 items selected"); // with the folder
  await open("lake");
  await expect.poll(countFiles).toBe("20 items selected");
  await dialog.getByRole("button", { name: "File", exact: true }).click();
  await open("many");
  await expect.poll(countFiles).toBe("5000 items selected");
});

test("windows that upload files of one name in the same moment keep both", async () => {
  const { page } = await openApp({ cloud: await startTestCloud(), user: "alex" });
  await page.getByRole("button", { name: "Attach" }).waitFor();
  await loadPageModule(page, "pages/storage/data/free-names.ts", "freeNames");
  const paths = await page.evaluate(() => {
    const { storage } = __webStore.cloudFiles;
    const claimInAWindow = () => new freeNames.FreeNames(storage).claim("/a.txt");
    return Promise.all([claimInAWindow(), claimInAWindow()]);
  });
  expect(paths).toEqual(["/a.txt", "/a(1).txt"]);
});

test("favourites are texts as they are, and links that outlast the page", async () => {
  const cloud = await startTestCloud();
  await cloud.fault("user-files", { add: ["a & b.txt", "ideas/海 #1?.png", "ideas/deeper/c.txt"] });
  const { page } = await openApp({ cloud, user: "alex" });
  await page.getByRole("button", { name: "Attach" }).waitFor();
  await loadPageModule(page, "pages/storage/data/file-links.ts", "fileLinks");
  const results = await page.evaluate(() => {
    const links = new fileLinks.FileLinks(__webStore.cloudFiles.storage);
    return links.favoritesOf(["/a & b.txt", "/ideas/"].map((key) => ({ key, fileName: "" })));
  });
  expect(results).toEqual([
    { type: "text", content: "This is a & b.txt.\n" },
    { type: "url", url: expect.stringContaining("Signature=") },
  ]);
  const texts = await page.evaluate(async () => {
    const { storage } = __webStore.cloudFiles;
    await storage.put("/empty.txt", new Blob([]));
    const links = new fileLinks.FileLinks(storage);
    return Promise.all([links.textOf("/empty.txt"), links.textOf("/a & b.txt", 4)]);
  });
  expect(texts).toEqual([
    { content: "", truncated: false },
    { content: "This", truncated: true },
  ]);
  const link = await fetch((results[1] as { readonly url: string }).url);
  expect(await link.text()).toBe("This is ideas/海 #1?.png.\n");
});

test("a folder of this machine is opened to the chat's tools, and closed again", async () => {
  const cloud = await startTestCloud();
  const { page, shell } = await openApp({ cloud, user: "alex" });
  const dialog = page.getByRole("dialog", { name: "Mount Disk" });
  const open = async () => {
    await page.getByRole("button", { name: "Attach" }).click();
    await page.getByRole("button", { name: "Mount Disk" }).click();
  };
  await open();
  shell.desktop.dialogAnswers.push("/home/alex/Lake Photos");
  await dialog.getByRole("button", { name: "Click the folder icon to select a host path" }).click();
  await dialog.getByText(/must start with a lowercase letter/).waitFor(); // with a blank in it
  await dialog.getByRole("textbox", { name: "Container Dir Name" }).fill("lake");
  // What the service doesn't take isn't mounted.
  const refusal = { message: "The container is busy" };
  await cloud.fault("chat-answers", { method: "chat.setMountPoints", error: refusal });
  const mount = dialog.getByRole("button", { name: "Mount", exact: true });
  await mount.click();
  await page.getByText(refusal.message).waitFor();
  await mount.click();
  await dialog.waitFor({ state: "detached" });

  await page.reload();
  await open();
  await dialog.getByText("/home/alex/Lake Photos").waitFor();
  await dialog.getByRole("button", { name: "Remove Disk lake" }).click();
  await dialog.getByText("/home/alex/Lake Photos").waitFor({ state: "detached" });
});

/** Drops a folder of this machine on the list, as a file manager does. */
async function dropFolder(page: Page, folder: string): Promise<void> {
  const { x, y } = (await page.getByRole("grid").boundingBox())!;
  const devTools = await page.context().newCDPSession(page);
  for (const type of ["dragEnter", "dragOver", "drop"] as const) {
    const data = { items: [], files: [folder], dragOperationsMask: 1 };
    await devTools.send("Input.dispatchDragEvent", { type, x: x + 50, y: y + 200, data });
  }
}
