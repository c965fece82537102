import { mkdirSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { temporaryFolder } from "#/cloud/test-cloud";
import { openApp, startTestCloud } from "./open-app";

test("a folder of 200 files is there as a whole after the connection was cut, and 5,000 files open like ten", async () => {
  const cloud = await startTestCloud();
  await cloud.fault("user-files", { add: ["many/photo #.jpg"], count: 5000 });
  const { page } = await openApp({ cloud, user: "alex" });
  await page.getByRole("button", { name: "Attach" }).click();
  await page.getByRole("button", { name: "My Cloud Storage" }).click();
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
  const isCut = page.waitForEvent("requestfailed");
  await page.context().setOffline(true);
  await isCut;
  await page.context().setOffline(false);
  await uploads.getByText("Complete").waitFor();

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

/** Drops a folder of this machine on the list, as a file manager does. */
async function dropFolder(page: Page, folder: string): Promise<void> {
  const { x, y } = (await page.getByRole("grid").boundingBox())!;
  const devTools = await page.context().newCDPSession(page);
  for (const type of ["dragEnter", "dragOver", "drop"] as const) {
    const data = { items: [], files: [folder], dragOperationsMask: 1 };
    await devTools.send("Input.dispatchDragEvent", { type, x: x + 50, y: y + 200, data });
  }
}
