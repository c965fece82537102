import { expect, test } from "vitest";
import { openApp, startTestCloud } from "./open-app";

test("the settings change the look and the language at once and for good, and lead back to the chat", async () => {
  const cloud = await startTestCloud();
  const first = await openApp({ cloud, user: "alex" });
  await first.page.getByRole("button", { name: "Alex Morgan" }).click();
  await first.page.getByRole("menuitem", { name: "Settings" }).click();
  await first.page.getByRole("radio", { name: "Dark" }).click();
  await first.page.getByRole("radio", { name: "简体中文" }).click();
  await first.page.getByRole("heading", { name: "外观" }).waitFor();
  await first.quit();

  const { page } = await openApp({ cloud, userData: first.userData });
  await page.getByRole("button", { name: "Alex Morgan" }).click();
  await page.getByRole("menuitem", { name: "设置" }).click();
  await page.getByRole("radio", { name: "深色", checked: true }).waitFor();
  expect(await page.evaluate(() => getComputedStyle(document.body).colorScheme)).toBe("dark");
  await page.getByRole("button", { name: "返回聊天" }).click();
  await page.getByRole("button", { name: "Alex Morgan" }).waitFor();
  expect(new URL(page.url()).pathname).toBe("/chat");
});
