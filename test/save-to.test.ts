/*
 * Saves and copies pictures from a page in two ways: through the services of the desktop host, and
 * through the browser's own means when there is no host. Each test loads the module under test
 * into the page as a global and drives it with functions that run there, so only serialisable
 * values go in and come out. The second test runs as a sequence over one folder: files stay from
 * step to step, and the final list of names depends on all the saves before it.
 */
import { statSync } from "node:fs";
import { expect, test } from "vitest";
import { pictureAddress } from "#/cloud/chat/pictures";
import { impossibleHere } from "#/contracts/host/host-actions";
import type * as HostServices from "#/pages/client/host-services";
import type * as BrowserSaving from "#/pages/client/save-to/browser-save-to-service";
import { openApp, startTestCloud } from "./open-app";
import { loadPageModule } from "./page-module";

// What the tests load into the page.
declare const host: typeof HostServices;
/**
 * Must have the same name as the global that loadPageModule is told to create. Only the type is
 * imported, so the module itself never runs in the test's process.
 */
declare const browser: typeof BrowserSaving;

test("a page saves a picture, sees how far it is, and hears what this window can't do", async () => {
  const cloud = await startTestCloud();
  const { page, userData, shell } = await openApp({ cloud });
  await loadPageModule(page, "pages/client/host-services.ts", "host");
  const picture = pictureAddress(cloud.settings, "lake", 1600, 1200);
  const { result, percents, refusal } = await page.evaluate(async (url) => {
    const { saveTo, host: desktop } = host.hostServices!;
    const seen: unknown[] = [];
    // Subscribed before the save begins, or the report of 0 percent would be missed.
    saveTo.onSaveProgress(({ operationId, percent }) => seen.push([operationId, percent]));
    const saved = await saveTo.save("media", url, { suggestedName: "lake.jpg", operationId: "lake" });
    const { filePath = "" } = saved as { filePath?: string };
    // The error is reduced to its name, which is what gets compared. Had the call succeeded, its
    // result would stand here and the comparison would fail.
    const refused = await desktop.showItemInFolder(filePath).catch((error: Error) => error.name);
    return { result: saved, percents: seen, refusal: refused };
  }, picture);
  // The suggested name ends in "jpg", but the picture is a PNG, and the file gets the extension of
  // its content.
  const filePath = `${userData}/lake.png`;
  expect(result).toEqual({ status: "saved", filePath });
  expect(statSync(filePath).size).toBeGreaterThan(100_000);
  expect([percents[0], percents.at(-1)]).toEqual([
    ["lake", 0],
    ["lake", 100],
  ]);
  // The call did reach the shell with the right path, and the page still hears that it is
  // impossible.
  expect([shell.desktop.calls.at(-1), refusal]).toEqual([["showItemInFolder", filePath], impossibleHere]);

  // The system can't read this kind of picture, nor what only the page holds.
  const copied = await page.evaluate(async () => {
    const canvas = new OffscreenCanvas(20, 10);
    // A canvas without a context can't be converted to a blob, so one is created although nothing
    // is drawn.
    canvas.getContext("2d");
    const drawn = await canvas.convertToBlob({ type: "image/webp" });
    await host.hostServices!.saveTo.copyMedia(URL.createObjectURL(drawn));
    const [item] = await navigator.clipboard.read();
    return item!.types;
  });
  // WebP went in, and PNG is what other programs find on the clipboard.
  expect(copied).toEqual(["image/png"]);
});

test("without the host, the browser saves and copies", async () => {
  const cloud = await startTestCloud();
  const { page, shell } = await openApp({ cloud });
  await loadPageModule(page, "pages/client/save-to/browser-save-to-service.ts", "browser");
  const picture = pictureAddress(cloud.settings, "lake", 400, 300);

  // A browser without file dialogs.
  await page.evaluate(() => Object.assign(globalThis, { showSaveFilePicker: undefined }));
  // The wait for the download starts together with the save, so the event can't pass unnoticed.
  const [download, result] = await Promise.all([
    page.waitForEvent("download"),
    page.evaluate((url) => new browser.BrowserSaveToService().save("media", url), picture),
  ]);
  expect([download.suggestedFilename(), result]).toEqual(["lake-400x300.png", { status: "saved" }]);

  // Where no page may read a picture, the browser fetches it by its link.
  await cloud.fault("answer", { path: "/pictures/*", headers: { "access-control-allow-origin": null } });
  const left = await page.evaluate((url) => new browser.BrowserSaveToService().save("media", url), picture);
  expect(left).toEqual({ status: "left-to-browser" });
  // Polled, as the call may reach the shell after the save has already returned.
  await expect.poll(() => shell.desktop.calls.at(-1)).toEqual(["openExternal", picture]);

  // The page's own file system stands in for the folder that a user would pick.
  await page.evaluate(() => {
    // Both pickers lead to the same folder. Like a real dialog, the one for files creates the file
    // before anything is written to it.
    Object.assign(globalThis, {
      showDirectoryPicker: () => navigator.storage.getDirectory(),
      showSaveFilePicker: async ({ suggestedName }: { suggestedName: string }) =>
        (await navigator.storage.getDirectory()).getFileHandle(suggestedName, { create: true }),
    });
  });
  // Saves with a new service and reports the outcome, the progress and the size of every file now
  // in the folder. An error becomes its name, so that the files can still be looked at after a
  // failure.
  const save = (...request: Parameters<BrowserSaving.BrowserSaveToService["save"]>) =>
    page.evaluate(async (options) => {
      const steps: (number | undefined)[] = [];
      const service = new browser.BrowserSaveToService();
      service.onSaveProgress(({ percent }) => steps.push(percent));
      const outcome = await service.save(...options).catch((error: Error) => error.name);
      const files: Record<string, number> = {};
      for await (const [name, file] of await navigator.storage.getDirectory()) {
        files[name] = (await (file as FileSystemFileHandle).getFile()).size;
      }
      return { outcome, steps, files };
    }, request);

  const saved = await save("media", picture, { suggestedName: "a", operationId: "1" });
  // The name was given as "a", and the extension comes from the picture.
  const size = saved.files["a.png"];
  expect(size).toBeGreaterThan(10_000);
  expect([saved.steps[0], saved.steps.at(-1)]).toEqual([0, 100]);

  // The connection breaks after 5000 bytes, within a picture of more than 10,000. The file from
  // the save before must keep its full size rather than be replaced by a piece.
  await cloud.fault("answer", { path: "/pictures/*", cutAfter: 5000 });
  const broken = await save("media", picture, "a");
  expect(broken).toMatchObject({ outcome: "TypeError", files: { "a.png": size } });

  // Only the second of the two pictures fails, and that must fail the whole save.
  await cloud.fault("answer", { path: "/pictures/*sea*", status: 404 });
  const sea = pictureAddress(cloud.settings, "sea", 400, 300);
  const refused = await save("multimedia", [picture, sea], "+b");
  expect(refused).toMatchObject({ outcome: "Error", files: { "a.png": size } });
  // The same save succeeds now without the fault being lifted, as it held for one answer. Had the
  // refused save left its first picture behind, this one would have to use another name and the
  // list below would differ.
  await save("multimedia", [picture, sea], "+b");
  await save("raw", "text", "md");
  // Picture 0 of "b" exists already, so the new one becomes "b_preview-0-2.png" and overwrites
  // nothing.
  const { files } = await save("multimedia", [picture], "b");
  expect(Object.keys(files).toSorted()).toEqual([
    "a.png",
    "b_preview-0-2.png",
    "b_preview-0.png",
    "b_preview-1.png",
    "preview.md",
  ]);

  // Browsers take no JPEG on the clipboard.
  const copied = await page.evaluate(async () => {
    const canvas = new OffscreenCanvas(20, 10);
    canvas.getContext("2d");
    const photo = await canvas.convertToBlob({ type: "image/jpeg" });
    await new browser.BrowserSaveToService().copyMedia(URL.createObjectURL(photo));
    const [item] = await navigator.clipboard.read();
    // Decoding the PNG shows that it is a whole picture of the same size, not just a blob with
    // another type.
    const { width, height } = await createImageBitmap(await item!.getType("image/png"));
    return [width, height];
  });
  expect(copied).toEqual([20, 10]);
});
