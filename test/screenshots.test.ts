import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { routes } from "#/pages/client/routes";
import { openApp, startTestCloud } from "./open-app";

/** To be opened and judged by people: no picture is compared with another. */
const folder = "out/screenshots";

interface Look {
  readonly language: "en" | "zh-CN";
  readonly colorScheme: "light" | "dark";
}

test(
  "every page fits into windows of any width, and leaves a picture of each",
  { timeout: 180_000 },
  async () => {
    await Promise.all([
      takePictures({ language: "en", colorScheme: "light" }),
      takePictures({ language: "zh-CN", colorScheme: "dark" }),
    ]);
  },
);

async function takePictures({ language, colorScheme }: Look): Promise<void> {
  const cloud = await startTestCloud();
  await cloud.fault("pace", { factor: 100 });
  const { page, shell } = await openApp({ cloud });
  const take = async (name: string) => {
    await page.waitForLoadState("networkidle");
    for (const width of [1280, 900, 420]) {
      await page.setViewportSize({ width, height: 800 });
      const path = `${folder}/${name}-${width}-${colorScheme}.png`;
      await page.screenshot({ path, animations: "disabled" });
      expect({ path, cut: await cutOff(page) }).toEqual({ path, cut: [] });
    }
  };

  await page.emulateMedia({ colorScheme });
  await page.evaluate((chosen) => localStorage.setItem("zavik-web-lang", chosen), language);
  await page.reload();
  await take("signIn");
  await page.locator("main button").click();
  await page.getByRole("textbox").fill("hello");
  await page.keyboard.press("Enter");
  await page.waitForURL(`**${routes.chat}/*`);

  const { signIn: _ofTheWebApplication, ...own } = routes;
  const pages = { ...own, conversation: new URL(page.url()).pathname, notFound: "/nowhere" };
  for (const [name, path] of Object.entries(pages)) {
    await page.goto(shell.pageOrigin + path.replaceAll(/:\w+/g, "some"));
    await take(name);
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
