/*
 * Chooses a dark theme and Chinese, quits, and checks that a second start shows both.
 */
import { expect, test } from "vitest";
import { openApp, startTestCloud } from "./open-app";

test("what the user chose is there after a restart", async () => {
  const cloud = await startTestCloud();
  const { page, userData, quit } = await openApp({ cloud });
  await page.getByText("Dark").click();
  await page.getByText("中文").click();
  await page.getByRole("heading", { name: "设置" }).waitFor();
  await quit();

  // The second start is given the first one's userData folder, and no user is signed in either
  // time.
  const again = await openApp({ cloud, userData });
  await again.page.getByRole("heading", { name: "设置" }).waitFor();
  expect(await again.page.evaluate(() => document.body.className)).toContain("zavik-theme-dark");
});
