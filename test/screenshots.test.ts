import type { Page, Request } from "playwright-core";
import { expect, onTestFinished, test } from "vitest";
import { TestClient } from "#/cloud/chat/test-client";
import { routes, tryPackagePath } from "#/pages/client/routes";
import { barriersOn } from "./barriers";
import { openApp, signIn, startTestCloud } from "./open-app";

/** To be opened and judged by people: no picture is compared with another. */
const folder = "out/screenshots";

const widths = [1280, 900, 420] as const;
const height = 800;
const looks = [
  { language: "en", colorScheme: "light" },
  { language: "zh-CN", colorScheme: "dark" },
] as const;
type Look = (typeof looks)[number];

const flow = `inputs_def: [{handle: name}]
nodes:
  - {node_id: tea, values: [{handle: leaf, json_schema: {type: string}, value: green}]}
  - {node_id: brew, task: {executor: {name: python}, inputs_def: [{handle: leaf}]}}`;

test("every page can be read and heard, fits into windows of any width, and leaves a picture of each", async () => {
  const cloud = await startTestCloud();
  await cloud.fault("pace", { factor: 100 });
  const { page } = await openApp({ cloud });
  for (const look of looks) {
    await dress(page, look);
    await takePictures(page, "signIn", look);
  }

  await signIn(page, cloud, "alex");
  const client = await TestClient.signIn(cloud);
  onTestFinished(() => client.close());
  await client.procedure("createProject", { projectId: "some", name: "Tea" });
  await client.procedure("updateProjectFiles", {
    projectId: "some",
    upsert: { "/app/workspace/subflows/main/subflow.zv.yaml": flow },
  });
  await page.getByRole("textbox").fill("hello");
  await page.keyboard.press("Enter");
  await page.waitForURL(`**${routes.chat}/*`);

  const { signIn: _ofTheWebApplication, ...own } = routes;
  const pages = {
    ...own,
    tryPackage: `${tryPackagePath("image-studio")}?blockName=add-watermark`,
    conversation: new URL(page.url()).pathname,
    notFound: "/nowhere",
  };
  const requests = new Set<Request>();
  page.on("request", (request) => requests.add(request));
  page.on("requestfinished", (request) => requests.delete(request));
  page.on("requestfailed", (request) => requests.delete(request));
  const rest = () => expect.poll(() => restsWithout(page, requests)).toBe(true);
  // The page of the launcher comes later: the browser then asks whether to open the program, and hears nothing else.
  await dress(page, looks[0]);
  for (const [path, ...buttons] of dialogs) {
    await follow(page, path);
    await rest();
    for (const name of buttons) await page.getByRole("button", { name, exact: true }).click();
    await rest();
    const dialog = buttons.at(-1)!;
    await takePictures(page, dialog, looks[0]);
    await page.emulateMedia({ colorScheme: "dark" });
    await expectNoBarriers(page, dialog);
    await page.emulateMedia({ colorScheme: "light" });
  }

  for (const look of looks.toReversed()) {
    await dress(page, look);
    for (const [name, path] of Object.entries(pages)) {
      await follow(page, path.replaceAll(/:\w+/g, "some"));
      await rest();
      await takePictures(page, name, look);
    }
  }
});

/** Where they are, and the buttons that open them. */
const dialogs = [
  [routes.chat, "Attach File", "My Cloud Storage"],
  [routes.secrets, "New Item", "Next Step"],
  [routes.applets, "New Applet"],
  [routes.billing, "Buy credits"],
  [routes.webIde, "Add node"],
] as const;

/** Goes to another page as a link does, which costs much less than to load it anew. */
async function follow(page: Page, path: string): Promise<void> {
  await page.setViewportSize({ width: widths[0], height });
  await page.evaluate((to) => {
    history.pushState(null, "", to);
    dispatchEvent(new PopStateEvent("popstate"));
  }, path);
}

/** Tells whether a page asks for nothing, also after what came last has been drawn. */
async function restsWithout(page: Page, requests: ReadonlySet<Request>): Promise<boolean> {
  for (let frames = 0; frames < 6; frames++) {
    await page.waitForFunction(
      () => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve, 0, true))),
    );
    if (requests.size > 0) return false;
  }
  return true;
}

async function dress(page: Page, { language, colorScheme }: Look): Promise<void> {
  await page.emulateMedia({ colorScheme });
  await page.evaluate((chosen) => localStorage.setItem("zavik-web-lang", chosen), language);
  await page.reload();
  await page.waitForLoadState("networkidle");
}

async function takePictures(page: Page, name: string, { colorScheme }: Look): Promise<void> {
  for (const width of widths) {
    await page.setViewportSize({ width, height });
    const path = `${folder}/${name}-${width}-${colorScheme}.png`;
    await page.screenshot({ path, animations: "disabled" });
    expect({ path, cut: await cutOff(page) }).toEqual({ path, cut: [] });
  }
  await expectNoBarriers(page, name);
}

async function expectNoBarriers(page: Page, name: string): Promise<void> {
  expect({ name, barriers: await barriersOn(page) }).toEqual({ name, barriers: [] });
}

/**
 * What reaches over the right edge of the window, where nobody can read or click it. A canvas is moved for that, and so are
 * tabs, but for the chosen one.
 */
function cutOff(page: Page): Promise<string[]> {
  return page
    .locator(":is(a, button, h1, h2, p):not([role=application] *, [aria-selected=false]):visible")
    .evaluateAll((elements) =>
      elements
        .filter((element) => element.getBoundingClientRect().right > innerWidth)
        .map((element) => element.textContent),
    );
}
