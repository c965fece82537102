import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { routes } from "#/pages/client/routes";
import { openApp, signIn, startTestCloud } from "./open-app";

/** To be opened and judged by people: no picture is compared with another. */
const folder = "out/screenshots";

const looks = [
  { language: "en", colorScheme: "light" },
  { language: "zh-CN", colorScheme: "dark" },
] as const;
type Look = (typeof looks)[number];

test("every page fits into windows of any width, and leaves a picture of each", async () => {
  const cloud = await startTestCloud();
  await cloud.fault("pace", { factor: 100 });
  const { page, shell } = await openApp({ cloud });
  for (const look of looks) {
    await dress(page, look);
    await takePictures(page, "signIn", look);
  }

  await signIn(page, cloud, "alex");
  await page.getByRole("textbox").fill("hello");
  await page.keyboard.press("Enter");
  await page.waitForURL(`**${routes.chat}/*`);

  const { signIn: _ofTheWebApplication, ...own } = routes;
  const pages = { ...own, conversation: new URL(page.url()).pathname, notFound: "/nowhere" };
  for (const look of looks.toReversed()) {
    await dress(page, look);
    for (const [name, path] of Object.entries(pages)) {
      await page.goto(shell.pageOrigin + path.replaceAll(/:\w+/g, "some"));
      await page.waitForLoadState("networkidle");
      await takePictures(page, name, look);
    }
  }
});

async function dress(page: Page, { language, colorScheme }: Look): Promise<void> {
  await page.emulateMedia({ colorScheme });
  await page.evaluate((chosen) => localStorage.setItem("zavik-web-lang", chosen), language);
  await page.reload();
  await page.waitForLoadState("networkidle");
}

async function takePictures(page: Page, name: string, { colorScheme }: Look): Promise<void> {
  for (const width of [1280, 900, 420]) {
    await page.setViewportSize({ width, height: 800 });
    const path = `${folder}/${name}-${width}-${colorScheme}.png`;
    await page.screenshot({ path, animations: "disabled" });
    expect({ path, cut: await cutOff(page) }).toEqual({ path, cut: [] });
  }
}

/** What reaches over the right edge of the window, where nobody can read or click it. */
function cutOff(page: Page): Promise<string[]> {
  return page
    .locator("#root :is(a, button, h1, h2, p):visible")
    .evaluateAll((elements) =>
      elements
        .filter((element) => element.getBoundingClientRect().right > innerWidth)
        .map((element) => element.textContent),
    );
}
