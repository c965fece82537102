import { type BrowserContext, chromium } from "playwright-core";
import { expect, onTestFinished, test, vi } from "vitest";
import type { Cloud } from "#/cloud/start-cloud";
import { signInTo } from "#/cloud/test-sign-in";
import { signinNonceKey } from "#/contracts/host/signin";
import type { ChromiumShell } from "#/host/shell/chromium";
import { routes } from "#/pages/client/routes";
import { openApp, openLink, startTestCloud } from "./open-app";

test("one click signs in, a restart keeps it, and nothing is left for the next user", async () => {
  const cloud = await startTestCloud();
  const first = await openApp({ cloud });
  await first.page.getByRole("button", { name: "Login / Register" }).click();
  await first.page.getByText("Alex Morgan").waitFor();
  await first.quit();

  const { page, shell, userData } = await openApp({ cloud, userData: first.userData });
  await page.getByText("Alex Morgan").waitFor();
  await page.evaluate(() => sessionStorage.setItem("draft", "Dear diary"));
  await page.goto(shell.pageOrigin + routes.gallery);
  vi.spyOn(console, "error").mockReturnValueOnce();
  vi.spyOn(shell.session, "clearCookies").mockRejectedValueOnce(new Error("The cookies are locked"));
  await page.getByRole("button", { name: "Alex Morgan" }).click();
  await page.getByRole("menuitem", { name: "Log Out" }).click();
  await page.getByText("you are still signed in").waitFor();
  await page.getByRole("menuitem", { name: "Log Out" }).click();
  await page.getByRole("button", { name: "Login / Register" }).waitFor();
  expect(await shell.session.cookies()).toEqual([]);
  await page.evaluate(() => history.back());
  await expect.poll(() => new URL(page.url()).pathname).toBe(routes.chat);
  await page.getByRole("button", { name: "Login / Register" }).waitFor();

  const linkFor = answerForBrowser(shell, cloud);
  await page.getByRole("button", { name: "Login / Register" }).click();
  // Any web page can open a link with an id of its own, and would so read what is written from now on.
  await openLink({ cloud, userData, link: `zavik-ai://signin?authID=${await authIdOf("alex", cloud)}` });
  await page.evaluate(() => Object.assign(globalThis, { isSamePage: true }));
  await openLink({ cloud, userData, link: await linkFor("linxiao") });
  await page.getByRole("button", { name: "林晓" }).waitFor();
  expect(await page.evaluate(() => "isSamePage" in globalThis)).toBe(true); // it would load anew for another user
  expect(await page.evaluate(() => sessionStorage.getItem("draft"))).toBeNull();
});

test("titles, messages and drafts leave this machine with the user, preferences stay", async () => {
  const { page } = await openApp({ cloud: await startTestCloud(), user: "alex" });
  await page.evaluate(() => {
    localStorage.setItem("zavik-web-lang", "en");
    localStorage.setItem("zavik-kesh-image-guide-session-token:alex", "as a key store has encrypted it");
  });
  await page.getByRole("textbox").fill("Zebras");
  await page.keyboard.press("Enter");
  await page.waitForURL(`**${routes.chat}/*`);
  await page.getByRole("textbox").fill("Dear diary");
  const kept = async () => {
    const text = await page.evaluate(readStorages);
    const parts = ["Zebras", "Dear diary", "zavik-chat-wal", "session-token", "zavik-web-lang"];
    return parts.filter((part) => text.includes(part));
  };
  await expect.poll(kept).toHaveLength(5);
  await page.getByRole("button", { name: "Stop" }).click();
  await page.getByRole("button", { name: "Alex Morgan" }).click();
  await page.getByRole("menuitem", { name: "Log Out" }).click();
  await page.getByRole("button", { name: "Login / Register" }).waitFor();
  expect(await kept()).toEqual(["zavik-web-lang"]);
});

test("an expired session leads from a page to the sign-in, and back to the page", async () => {
  const cloud = await startTestCloud();
  const { page, shell } = await openApp({ cloud });
  await page.getByRole("button", { name: "Login / Register" }).click();
  await page.getByText("Alex Morgan").waitFor();
  await page.context().addCookies([{ name: "zavik-token", value: "expired", url: cloud.settings.webAppURL }]);
  await page.goto(shell.pageOrigin + routes.billing);
  await page.getByRole("button", { name: "Back to chat" }).waitFor();
  expect(new URL(page.url()).pathname).toBe(routes.billing);
});

test("a session that ends takes nothing away, and the next user finds nothing of the former one", async () => {
  const cloud = await startTestCloud();
  const { page, shell, userData } = await openApp({ cloud, user: "alex" });
  const message = page.getByPlaceholder("Describe your request here…");
  const notice = page.getByRole("status").filter({ hasText: /is still here|come back here/ });
  const signInAgain = notice.getByRole("button", { name: "Sign in" });
  const endSession = async () => {
    const cookie = { name: "zavik-token", value: "expired", url: cloud.settings.webAppURL };
    await page.context().addCookies([cookie]);
    await message.press("Enter");
    await signInAgain.waitFor();
  };
  await message.fill("Why is the sky blue?");
  await endSession();
  await signInAgain.click();
  await signInAgain.waitFor({ state: "detached" });
  expect(await message.inputValue()).toBe("Why is the sky blue?");
  await message.press("Enter");
  await page.getByText("Because air scatters").waitFor();

  await page.getByRole("button", { name: "New Chat" }).click();
  await message.fill("Dear diary");
  await endSession();
  const linkFor = answerForBrowser(shell, cloud);
  await signInAgain.click();
  await openLink({ cloud, userData, link: await linkFor("linxiao") });
  await page.getByRole("button", { name: "林晓" }).waitFor();
  expect(await message.inputValue()).toBe("");
  expect(await page.getByText(/diary|sky/).count()).toBe(0);
});

test("whoever signs out in one tab of a browser has left the others too", async () => {
  const { settings } = await startTestCloud();
  const context = await openBrowser();
  const [one, other] = [await context.newPage(), await context.newPage()];
  await one.goto(`${settings.webAppURL}${routes.signIn}?redirect=${routes.chat}`);
  const account = one.getByRole("button", { name: "Alex Morgan" });
  await account.waitFor();
  await other.goto(settings.webAppURL + routes.secrets);
  await other.getByRole("button", { name: "Alex Morgan" }).waitFor();
  await account.click();
  await one.getByRole("menuitem", { name: "Log Out" }).click();
  for (const page of [one, other]) await page.getByRole("button", { name: "Login", exact: true }).waitFor();
});

test("whoever opens the page with the key to an account can't close it or lead it away", async () => {
  const { settings } = await startTestCloud();
  const context = await openBrowser();
  await context.request.post(settings.webAppURL + routes.signIn, { form: { uid: "alex" } });
  const stranger = await context.newPage();
  const openFromThere = (path: string) =>
    stranger.evaluateHandle((url) => open(url)!, settings.webAppURL + path);
  /** As far as they can tell. */
  const isGone = (view: Awaited<ReturnType<typeof openFromThere>>) => view.evaluate(({ closed }) => closed);
  for (const path of [routes.imageGuide, "/Chat/%63onnect/"]) {
    const view = await openFromThere(path);
    await expect.poll(() => isGone(view)).toBe(true);
  }
  const opened = stranger.waitForEvent("popup");
  const chat = await openFromThere(routes.chat);
  const entry = (await opened).getByRole("button", { name: "Connect Agent" });
  await entry.waitFor();
  expect(await isGone(chat)).toBe(false);
  await entry.click();
  await expect.poll(() => isGone(chat)).toBe(true);
});

async function openBrowser(): Promise<BrowserContext> {
  const browser = await chromium.launch({ executablePath: process.env["CHROMIUM"] ?? "chromium" });
  onTestFinished(() => browser.close());
  return browser.newContext();
}

/** All that the page has stored, as one text. */
async function readStorages(): Promise<string> {
  const answerOf = <T>(request: IDBRequest<T>) =>
    new Promise<T>((resolve) => (request.onsuccess = () => resolve(request.result)));
  const records: unknown[] = [];
  for (const { name } of await indexedDB.databases()) {
    const database = await answerOf(indexedDB.open(name!));
    for (const store of database.objectStoreNames) {
      records.push(await answerOf(database.transaction(store).objectStore(store).getAll()));
    }
    database.close();
  }
  return JSON.stringify([records, localStorage, sessionStorage]);
}

/** Signs a user in as a browser does, and takes the id that brings an application along. */
/** Plays the browser: makes the link with which the page that the program last opened there leads back. */
function answerForBrowser(shell: ChromiumShell, cloud: Cloud): (uid: string) => Promise<string> {
  const opened = new Promise<string>((resolve) => {
    shell.desktop.openExternal = async (url) => resolve(url);
  });
  return async (uid) => {
    const nonce = new URL(await opened).searchParams.get(signinNonceKey);
    return `zavik-ai://signin?authID=${await authIdOf(uid, cloud)}&${signinNonceKey}=${nonce}`;
  };
}

async function authIdOf(uid: string, { settings }: Cloud): Promise<string> {
  const cookie = await signInTo(settings.webAppURL, uid);
  const answer = await fetch(`${settings.endpoints.PROD.apiURL}/v1/auth/auth_id`, { headers: { cookie } });
  return ((await answer.json()) as { authID: string }).authID;
}
