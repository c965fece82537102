import { readFileSync } from "node:fs";
import { expect, test } from "vitest";
import { openApp, startTestCloud } from "./open-app";
import { say } from "./say";

test("a chart is drawn, follows the theme and is saved, and no conversation without one loads the renderer", async () => {
  const cloud = await startTestCloud();
  await cloud.fault("pace", { factor: 100 });
  const { page, userData } = await openApp({ cloud, user: "alex" });
  const loaded: string[] = [];
  page.on("request", (request) => loaded.push(new URL(request.url()).pathname));
  const chartCode = () => loaded.filter((path) => /plotly|figure/.test(path));

  await say(page, "code");
  await page.getByRole("button", { name: "Copy", exact: true }).last().waitFor();
  await page.waitForLoadState("networkidle");
  expect(chartCode()).toEqual([]);

  await say(page, "Draw a chart of monthly sales");
  const figure = page.getByRole("figure", { name: "What the bakery sold" });
  const chart = figure.frameLocator("iframe").frameLocator("iframe");
  await figure.locator("[data-drawn]").waitFor();
  await chart.getByText("Visitors").waitFor();
  expect(chartCode()).not.toEqual([]);
  const ground = () =>
    chart
      .locator(".main-svg")
      .first()
      .evaluate((svg) => svg.style.background);
  expect(await ground()).toBe("rgb(255, 255, 255)");
  await page.emulateMedia({ colorScheme: "dark" });
  await expect.poll(ground).toBe("rgb(15, 17, 22)");

  await figure.getByRole("button", { name: "Export image" }).click();
  await page.getByRole("menuitem", { name: "Export PNG" }).click();
  await page.getByRole("menuitem", { name: "2x" }).click();
  await page.getByText("Exported PNG image (2x)").waitFor();
  const picture = readFileSync(`${userData}/What_the_bakery_sold.png`);
  expect([picture.readUInt32BE(16), picture.readUInt32BE(20)]).toEqual([2400, 1600]);

  await say(page, "Draw a map of China's tea provinces");
  const map = page.getByRole("figure", { name: "Tea, 10,000 tonnes a year" });
  await map.locator("[data-drawn]").waitFor();

  // Whoever comes back to a chart finds it as it was.
  const { length } = chartCode();
  await page.getByRole("button", { name: "New Chat", exact: true }).click();
  await map.waitFor({ state: "detached" });
  await page.goBack();
  await figure.locator("[data-drawn]").waitFor();
  expect(chartCode().length).toBe(length);

  // One that has ended meanwhile is drawn anew.
  await page.getByRole("button", { name: "New Chat", exact: true }).click();
  await map.waitFor({ state: "detached" });
  const left = page.locator('iframe[aria-label^="Tea"]');
  const content = left.contentFrame().frameLocator("iframe").locator("body");
  await content.evaluate(() => top!.postMessage("past our own document", "*"));
  await left.waitFor({ state: "detached" });
  await page.goBack();
  await map.locator("[data-drawn]").waitFor();
});
