import { readdirSync, readFileSync, statSync } from "node:fs";
import path from "node:path";
import { expect, test } from "vitest";
import { openApp, signIn, startTestCloud } from "./open-app";

// Where the browser packs what it stores, such letters stay together.
const [said, folder] = ["qxzvjkwp", "wjqxkzvb"];

test("nothing seen of a user is on the disk after signing out and a start; unsent messages, preferences and others stay", async () => {
  const cloud = await startTestCloud();
  await cloud.fault("user-files", { add: [`${folder}/notes.txt`], count: 1 });
  const first = await openApp({ cloud, user: "alex" });
  const { page, userData } = first;
  const grant = page.waitForResponse("**/api/sts");
  const message = page.getByPlaceholder("Describe your request here…");
  await message.fill(`Why is the sky blue, ${said}?`);
  await message.press("Enter");
  await page.getByText("Because air scatters").waitFor();
  await page.getByRole("button", { name: "Stop" }).waitFor({ state: "detached" });
  await page.getByRole("button", { name: "Attach" }).click();
  await page.getByRole("button", { name: "My Cloud Storage" }).click();
  await page.getByRole("dialog").getByRole("grid").getByText(folder).waitFor();
  const { credentials } = ((await (await grant).json()) as { data: { credentials: object } }).data;
  const keys = Object.values(credentials).map(String);
  // So much that the browser packs it when it starts again.
  await page.evaluate((text) => {
    localStorage.setItem("zavik-chat-wal:v1:alex:old", text.repeat(20_000));
    localStorage.setItem("zavik-web-prefers-color-scheme", "dark");
  }, said);
  await first.quit();
  const seen = ["alex@example.com", "air scatters", said, folder];
  expect(findOnDisk(userData, seen)).toEqual(expect.arrayContaining([said, folder]));
  expect(findOnDisk(userData, keys)).toEqual([]); // these are never written down

  const second = await openApp({ cloud, userData });
  await cloud.fault("chat-connections", { refuse: 1000, cutAfter: 0 });
  const sender = second.page.getByPlaceholder("Describe your request here…");
  await sender.fill("Are you there?");
  await sender.press("Enter");
  await second.page.getByText("Are you there?").waitFor();
  await second.page.getByRole("button", { name: "Alex Morgan" }).click();
  await second.page.getByRole("menuitem", { name: "Log Out" }).click();
  await second.page.getByRole("button", { name: "Login / Register" }).waitFor();
  await signIn(second.page, cloud, "linxiao");
  await second.page.getByRole("button", { name: "林晓" }).waitFor();
  await second.quit();

  const third = await openApp({ cloud, userData });
  await third.page.getByRole("button", { name: "林晓" }).waitFor();
  await third.quit();
  expect(findOnDisk(userData, seen)).toEqual([]);

  await cloud.fault("chat-connections", { refuse: 0 });
  const { page: last } = await openApp({ cloud, userData, user: "alex" });
  await last.locator("[data-conversation-key]").getByRole("button").first().click();
  await expect
    .poll(() => last.getByPlaceholder("Describe your request here…").inputValue())
    .toBe("Are you there?");
  await last.locator("body.zavik-theme-dark").waitFor();
});

/** Which of the texts stand in the files of a folder, as browsers write them. */
function findOnDisk(place: string, texts: readonly string[]): readonly string[] {
  const files = readdirSync(place, { recursive: true, encoding: "utf8" })
    .map((name) => path.join(place, name))
    .filter((file) => statSync(file).isFile())
    .map((file) => readFileSync(file));
  return texts.filter((text) =>
    files.some((bytes) => bytes.includes(text) || bytes.includes(text, 0, "utf16le")),
  );
}
