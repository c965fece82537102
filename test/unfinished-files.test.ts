/*
 * Tests the dialog with the user's files where work on the storage is cut short or overtaken: a
 * rename killed halfway, keys that have ended, an upload that is left, a file that somebody else
 * removes. Faults of the test cloud bring about these states and have to be set before the step
 * that meets them. The page is driven as a user would, and where its word isn't enough, lookInto
 * tells what really lies in the storage.
 */
import { readdirSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import type { Dialog, Page } from "playwright-core";
import { expect, test } from "vitest";
import { temporaryFolder, type TestCloud } from "#/cloud/test-cloud";
import { killApp, openApp, startTestCloud } from "./open-app";

interface Stored {
  readonly objects: readonly string[];
  /** What has parts, but isn't complete. */
  readonly unfinished: readonly string[];
}

/**
 * The empty order is sent for its reply alone, which describes the storage.
 */
const lookInto = async (cloud: TestCloud) => (await cloud.fault("user-files", {})) as Stored;

/** Opens the dialog with the user's files. */
async function openFiles(page: Page) {
  await page.getByRole("button", { name: "Attach" }).click();
  await page.getByRole("button", { name: "My Cloud Storage" }).click();
  const dialog = page.getByRole("dialog");
  const files = dialog.getByRole("grid");
  // Rows are found by a part of their name and looked up afresh at each use, so a locator stays
  // good while the list changes.
  return { dialog, files, row: (name: string) => files.getByRole("row", { name }) };
}

/**
 * Writes a file of zero bytes for each entry, with the key as its name and the value as its
 * length, and hands them to the page together. It returns when the files are chosen, not when they
 * have arrived.
 */
async function upload(page: Page, sizes: Readonly<Record<string, number>>): Promise<void> {
  const folder = temporaryFolder();
  const paths = Object.entries(sizes).map(([name, size]) => {
    writeFileSync(join(folder, name), new Uint8Array(size));
    return join(folder, name);
  });
  // The wait begins before the click, since the event would be missed if nobody listened yet.
  const chooser = page.waitForEvent("filechooser");
  await page.getByRole("button", { name: "Upload", exact: true }).click();
  await (await chooser).setFiles(paths);
}

test("a folder that gets a name while the program is killed has it after the next start, with all its files", async () => {
  const cloud = await startTestCloud();
  // The space and the # in the name have to be escaped in an address, so a careless copy would
  // miss these files.
  await cloud.fault("user-files", { add: ["album/photo #.jpg"], count: 300 });
  const first = await openApp({ cloud, user: "alex" });
  const { row } = await openFiles(first.page);
  await row("album").click();
  // Copies into trip are held back, so the rename is still under way when the poll has seen 21 of
  // the 300 files. The fault lasts for 1000 requests, more than one for each file.
  const slow = { service: "object-store", method: "PUT", path: "*/trip/*", times: 1000, delay: 200 };
  await cloud.fault("answer", slow);
  await first.page.keyboard.press("F2");
  await first.page.keyboard.insertText("trip");
  await first.page.keyboard.press("Enter");
  const count = async (folder: string) =>
    (await lookInto(cloud)).objects.filter((key) => key.includes(`/${folder}/`)).length;
  await expect.poll(() => count("trip")).toBeGreaterThan(20);
  await killApp(first);

  // The new start gets the data folder of the killed one and the same cloud, so what is left of
  // the rename can be found.
  const { page } = await openApp({ cloud, userData: first.userData, user: "alex" });
  const again = await openFiles(page);
  // The half copy is no folder to work with, and neither is what will be gone.
  await again.row("Renaming to trip").waitFor();
  // One row is the head, so the album and the words "Renaming to trip" share the other, and the
  // half-made trip has no row of its own.
  expect(await again.files.getByRole("row").count()).toBe(2); // with the head
  expect(await again.row("album").getAttribute("aria-disabled")).toBe("true");
  // With no times left the fault ends, and the remaining copies are no longer held back.
  await cloud.fault("answer", { ...slow, times: 0 });
  await again.row("album").waitFor({ state: "detached" });
  await again.row("trip").waitFor();
  expect([await count("album"), await count("trip")]).toEqual([0, 300]);
});

test("files come and go although the keys have ended and the machine's clock is wrong", async () => {
  const cloud = await startTestCloud();
  await cloud.fault("user-files", { add: ["notes.txt"] });
  const { page, userData } = await openApp({ cloud, user: "alex" });
  const { dialog, row } = await openFiles(page);
  await row("notes.txt").click();
  // Downloads land in the data folder. The count has to reach 2 in the second round, so the later
  // file must not replace the earlier one.
  const saved = () => readdirSync(userData).filter((name) => name.startsWith("notes"));
  // The clock is wrong once in each direction.
  for (const [index, clockAhead] of [3600, -3600].entries()) {
    await cloud.fault("user-files", { endKeys: true, clockAhead });
    // A large file and one of 5 bytes go up together, so both sizes have to cope with ended keys.
    await upload(page, { [`film ${clockAhead}.mp4`]: 11 * 1024 * 1024, [`photo ${clockAhead}.jpg`]: 5 });
    await dialog.getByRole("status").getByText("Complete").waitFor();
    // The upload needed working keys, and the download must not be able to live off those, so they
    // are ended once more.
    await cloud.fault("user-files", { endKeys: true });
    await dialog.getByRole("button", { name: "Download" }).click();
    await expect.poll(() => saved().length).toBe(index + 1);
  }
  await cloud.fault("user-files", { endKeys: true });
  await dialog.getByRole("button", { name: "Select" }).click();
  await page.getByText("notes.txt").first().waitFor();
  await dialog.waitFor({ state: "detached" });
});

test("nobody leaves an upload by mistake, and of one that was left nothing stays in the storage", async () => {
  const cloud = await startTestCloud();
  const { page } = await openApp({ cloud, user: "alex" });
  const { dialog } = await openFiles(page);
  // The film's requests are slowed down so that the upload outlasts the questions that follow.
  await cloud.fault("answer", {
    service: "object-store",
    method: "PUT",
    path: "*film*",
    times: 1000,
    delay: 300,
  });
  await upload(page, { "film.mp4": 30 * 1024 * 1024 });
  // The pattern leaves out 0%, so a part of the film has gone up before anybody tries to leave.
  await dialog.getByText(/^[1-9]\d*%$/).waitFor();
  const asked: string[] = [];
  // Has to be called before the step that raises the question. It answers one question only, and
  // once there is a listener, a dialog that gets no answer would hold up the page.
  const answerNext = (answer: (question: Dialog) => Promise<void>) =>
    page.once("dialog", (question) => {
      asked.push(question.type());
      void answer(question);
    });
  answerNext((question) => question.dismiss());
  // The page reloads itself here, because page.reload would wait for a load that the dismissed
  // question prevents.
  await page.evaluate(() => location.reload());
  await expect.poll(() => asked.length).toBe(1);
  await dialog.getByRole("button", { name: "Cancel" }).last().click();
  await page.getByRole("button", { name: "Alex Morgan" }).click();
  await page.getByRole("menuitem", { name: "Log Out" }).click();
  // That this question comes up shows that the upload goes on after the dialog was cancelled.
  await page
    .getByRole("alertdialog", { name: "Stop the uploads?" })
    .getByRole("button", { name: "Cancel" })
    .click();
  await page.keyboard.press("Escape");
  expect((await lookInto(cloud)).unfinished).toEqual(["users/alex/film.mp4"]);

  answerNext((question) => question.accept());
  await page.reload();
  expect(asked).toEqual(["beforeunload", "beforeunload"]);
  // Polled, since the storage may be cleared some time after the page has gone.
  await expect.poll(async () => (await lookInto(cloud)).unfinished).toEqual([]);
});

test("files are put in order by the whole head, leave their folder by the path above, and are missed when they are gone", async () => {
  const cloud = await startTestCloud();
  await cloud.fault("user-files", { add: ["trips/lake/map.pdf", "trips/notes.txt"] });
  const { page } = await openApp({ cloud, user: "alex" });
  const { dialog, files, row } = await openFiles(page);
  const size = dialog.getByRole("columnheader", { name: "Size" });
  const { width, height } = (await size.boundingBox())!;
  const orders = [];
  for (let click = 0; click < 3; click++) {
    // The click lands 3 pixels inside the lower right corner, away from the words, because the
    // whole cell has to react.
    await size.click({ position: { x: width - 3, y: height - 3 } });
    orders.push(await size.getAttribute("aria-sort"));
  }
  // The third click takes the order away again, and no other column may have taken it over.
  expect(orders).toEqual(["ascending", "descending", null]);
  expect(await files.locator("[aria-sort]").count()).toBe(0);

  await row("trips").dblclick();
  await row("lake").dblclick();
  const from = (await row("map.pdf").boundingBox())!;
  const to = (await dialog.getByRole("button", { name: "File", exact: true }).boundingBox())!;
  await page.mouse.move(from.x + 50, from.y + 10);
  await page.mouse.down();
  // The way is split into 5 moves, so the page sees the pointer travel between press and release.
  await page.mouse.move(to.x + 10, to.y + 10, { steps: 5 });
  await page.mouse.up();
  await dialog.getByRole("button", { name: "File", exact: true }).click();
  // The row is found in the top folder only if the drop has moved the file there.
  await row("map.pdf").click();
  // Somebody else is faster.
  await cloud.fault("user-files", { remove: ["map.pdf"] });
  await page.keyboard.press("F2");
  await page.keyboard.insertText("plan");
  await page.keyboard.press("Enter");
  await page.getByText("'map.pdf' is no longer there").waitFor();
  await row("map.pdf").waitFor({ state: "detached" });
});
