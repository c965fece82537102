import { readdirSync, writeFileSync } from "node:fs";
import path from "node:path";
import { setTimeout as sleep } from "node:timers/promises";
import { expect, test } from "vitest";
import { postBinding } from "#/bridge/chromium-protocol";
import { takeInstanceLock } from "#/host/shell/instance-lock";
import type { Sender } from "#/host/shell/shell";
import { openApp, startTestCloud } from "./open-app";

test("a start waits until the former one has quit, and finds what its page has stored", async () => {
  const cloud = await startTestCloud();
  const first = await openApp({ cloud });
  await first.page.evaluate(() => localStorage.setItem("zavik-web-prefers-color-scheme", "dark"));
  void first.quit();
  const release = await takeInstanceLock(first.userData, [], () => true);
  expect(readdirSync(path.join(first.userData, "chromium"))).not.toContain("SingletonLock");
  release!();

  const { page } = await openApp({ cloud, userData: first.userData });
  await page.locator("body.zavik-theme-dark").waitFor();
});

test("from its first moment a page has the user's theme and the program's name, however slow the rest is", async () => {
  const { page } = await openApp({ cloud: await startTestCloud(), user: "alex" });
  await page.emulateMedia({ colorScheme: "light" });
  await page.evaluate(() => localStorage.setItem("zavik-web-prefers-color-scheme", "dark"));
  await page.addInitScript(() => {
    requestAnimationFrame(() => {
      const { className, innerText } = document.body;
      Object.assign(globalThis, { firstFrame: `${className} ${innerText}` });
    });
  });
  await page.route("**/assets/*.js", async (script) => {
    await sleep(500);
    await script.continue();
  });
  let answer = () => {};
  const isAnswered = new Promise<void>((resolve) => (answer = resolve));
  await page.route("**/v1/users/*", async (profile) => {
    await isAnswered;
    await profile.continue();
  });
  await page.reload();
  expect(await page.evaluate("firstFrame")).toMatch(/zavik-theme-dark.* ZAVIK AI/);
  await page.getByRole("heading", { name: "ZAVIK AI" }).waitFor();
  answer();
  await page.getByText("Alex Morgan").waitFor();
});

test("the page leads nowhere else, and the system's browser opens what lies outside", async () => {
  const cloud = await startTestCloud();
  const { page, shell } = await openApp({ cloud });
  const outside = `${cloud.settings.webAppURL}/sign-in`;
  const opened = () => shell.desktop.calls.filter(([name]) => name === "openExternal").map(([, url]) => url);

  await page.evaluate((url) => void location.assign(url), `${outside}?by=script`);
  await page.evaluate((url) => void open(url), `${outside}?by=window`);
  await page.evaluate((url) => {
    document.body.insertAdjacentHTML("beforeend", `<a href="${url}" style="position: fixed; top: 0">out</a>`);
  }, `${outside}?by=click`);
  await page.getByText("out", { exact: true }).click({ modifiers: ["ControlOrMeta"] });
  const all = ["script", "window", "click"].map((way) => `${outside}?by=${way}`);
  await expect.poll(() => new Set(opened())).toEqual(new Set(all)); // each goes its own way, some take longer
  expect(new URL(page.url()).origin).toBe(shell.pageOrigin);
  expect(shell.windows()).toHaveLength(1);

  // A file is saved, and no empty window stays behind.
  const devtools = await page.context().browser()!.newBrowserCDPSession();
  const addresses = async () => {
    const { targetInfos } = await devtools.send("Target.getTargets");
    return targetInfos.filter(({ type }) => type === "page").map(({ url }) => url);
  };
  const toPages = [`${shell.pageOrigin}/`, ...all].toSorted();
  await expect.poll(async () => (await addresses()).toSorted()).toEqual(toPages);
  await shell.desktop.openExternal(
    `${cloud.settings.endpoints.PROD.cloudStoragePublicDomain}/samples/sales.csv`,
  );
  await expect.poll(async () => (await addresses()).toSorted()).toEqual(toPages);
});

test("the host knows who speaks to it", async () => {
  const { page, shell } = await openApp({ cloud: await startTestCloud() });
  const heard: Sender[] = [];
  shell.channel.onMessage("hello", (_values, sender) => void heard.push(sender));
  await page.evaluate((post) => {
    const global = globalThis as unknown as Record<string, (json: string) => void>;
    const frame = document.body.appendChild(document.createElement("iframe"));
    const inFrame = frame.contentWindow as unknown as typeof global;
    inFrame[post]!(JSON.stringify({ kind: "message", name: "hello", values: [] }));
  }, postBinding);
  const own = { windowId: shell.windows()[0]!.id, origin: shell.pageOrigin };
  await expect.poll(() => heard).toEqual([{ ...own, isMainFrame: false }]);

  shell.channel.handle("who", (_value, sender) => sender);
  const answer = await page.evaluate(() =>
    (globalThis as unknown as { desktopShell: { invoke(name: string): unknown } }).desktopShell.invoke("who"),
  );
  expect(answer).toEqual({ ...own, isMainFrame: true });
});

test("a page knows the path of a picked file as soon as it hears of it", async () => {
  const { page, userData } = await openApp({ cloud: await startTestCloud() });
  const file = path.join(userData, "picked.txt");
  writeFileSync(file, "text");
  await page.evaluate(() => {
    const { vscode } = globalThis as unknown as {
      vscode: { webUtils: { getPathForFile(file: File): string } };
    };
    const input = document.body.appendChild(document.createElement("input"));
    input.type = "file";
    input.addEventListener("change", () => {
      document.title = vscode.webUtils.getPathForFile(input.files![0]!);
    });
  });
  await page.locator("input[type=file]").setInputFiles(file);
  await expect.poll(() => page.title()).toBe(file);
});

test("a page can't build code from text", async () => {
  const { page } = await openApp({ cloud: await startTestCloud() });
  // In a later task, since the policy doesn't hold for what a test itself runs.
  const outcome = await page.evaluate(
    () =>
      new Promise((resolve) => {
        addEventListener("error", (event) => resolve((event.error as Error).name));
        // oxlint-disable-next-line typescript/no-implied-eval
        setTimeout(() => resolve(new Function("return 'built'")()));
      }),
  );
  expect(outcome).toBe("EvalError");
});
