/*
 * Drives the page of secrets against a test cloud that is started anew for each test, twice in the
 * desktop application and once in a plain browser. The first test collects what the page logs and
 * requests, adds the telemetry and the files left on disk, and looks for the secret in all of it
 * at the end. The others sign in with another service, in a separate browser page or in a popup.
 * They share two helpers: beginSignIn returns as soon as the sign-in button is pressed, so callers
 * get ready beforehand for what opens, and remove expects a single item and leaves an empty list.
 */
import { readdirSync, readFileSync, statSync } from "node:fs";
import path from "node:path";
import { chromium, type Page } from "playwright-core";
import { expect, onTestFinished, test } from "vitest";
import { routes } from "#/pages/client/routes";
import { button } from "./button";
import { openApp, startTestCloud } from "./open-app";

const textbox = (page: Page, name: string) => page.getByRole("textbox", { name, exact: true });

test("a secret is written, changed and deleted, and nothing on this machine or in a log knows it", async () => {
  const cloud = await startTestCloud();
  const { page, userData, quit } = await openApp({ cloud, user: "alex" });
  // One list takes console texts, uncaught errors and request addresses, so that a single filter
  // at the end covers them.
  const heard: string[] = [];
  page.on("console", (message) => heard.push(message.text()));
  page.on("pageerror", (error) => heard.push(String(error.stack)));
  page.on("request", (request) => heard.push(request.url()));
  const secret = "unfindable-9f3e7c"; // short, for parsers quote short texts as a whole

  await button(page, "Secrets").click();
  await button(page, "New Item").click();
  await button(page, "Next Step").click();
  await textbox(page, "Secret Name").fill("Weather");
  await textbox(page, "Key").fill("API_TOKEN");
  await textbox(page, "Value").fill(secret);
  // The refusal quotes the secret, so an error path that logged the server's message would put it
  // into `heard`.
  const refusal = { status: 400, body: { message: `Not allowed: ${secret}` } };
  // The fault has to be spent by the first Create, for the second press sends the same form and
  // must succeed.
  await cloud.fault("answer", { service: "vault", method: "POST", ...refusal });
  await button(page, "Create").click();
  await page.getByRole("alert").waitFor();
  await button(page, "Create").click(); // all that was written is still there
  await page.getByRole("heading", { name: "Weather" }).waitFor();
  // count() doesn't wait, so the heading is awaited first; otherwise 0 could merely mean that
  // nothing had been drawn yet.
  expect(await page.getByText(secret).count()).toBe(0);
  await button(page, "Show API_TOKEN").click();
  await page.getByText(secret).waitFor();
  await button(page, "Copy API_TOKEN").click();
  await page.getByText("Copy API_TOKEN", { exact: true }).waitFor();

  await button(page, "Edit").click();
  await textbox(page, "Secret Name").fill("Weather in Oslo");
  // Escape with a changed name must ask before it discards. Cancel returns to the form with the
  // new name still in it, which is what Modify then saves.
  await page.keyboard.press("Escape");
  const question = page.getByRole("alertdialog", { name: "Discard what you have changed?" });
  await question.getByRole("button", { name: "Cancel" }).click();
  await button(page, "Modify").click();
  await page.getByRole("heading", { name: "Weather in Oslo" }).waitFor();

  // Answers that the page can't use are no reason to quote them.
  for (const status of [400, 200]) {
    // Set before the reload, whose request it is meant to hit. With 400 the status is the failure;
    // with 200 it is the body, which is the bare secret and not JSON. Both must end at Retry, and
    // the request after that gets the real answer.
    await cloud.fault("answer", { path: "/v1/vaultlet", status, body: secret });
    await page.reload();
    await button(page, "Retry").click();
    await page.getByRole("heading", { name: "Weather in Oslo" }).waitFor();
  }
  await remove(page);

  // The application is closed before its folder is searched, so that what it writes on its way out
  // is searched too.
  await quit();
  heard.push(await (await fetch(cloud.settings.telemetry!.url)).text());
  // Comparing the filtered list with an empty one, instead of checking a boolean, makes a failure
  // print the texts that gave the secret away.
  expect(heard.filter((text) => text.includes(secret))).toEqual([]);
  expect(filesWith(secret, userData)).toEqual([]);
});

test("a sign-in with another service ends in the browser, and the application's window then shows it", async () => {
  const cloud = await startTestCloud();
  const { page, shell } = await openApp({ cloud, user: "alex" });
  await button(page, "Secrets").click();
  await beginSignIn(page);
  // Yields the address of the latest openExternal call. Until there is one it yields undefined, in
  // spite of the cast, which is why the next line polls before the address is used.
  const opened = () => shell.desktop.calls.findLast(([name]) => name === "openExternal")?.[1] as string;
  await expect.poll(opened).toContain("/provider/");

  // browser.newPage() makes a context of its own, so this page shares no cookies or storage with
  // the application's page.
  const browser = await page.context().browser()!.newPage();
  await browser.goto(opened());
  await button(browser, "Allow").click();
  await browser.getByText("Authentication successful!").waitFor();
  // An exact comparison: by now the address must have lost its query, and a `?sessionID=…` left
  // standing would fail here.
  expect(browser.url()).toBe(cloud.settings.webAppURL + routes.credentialCallback);

  await page.getByText("Account Connected").waitFor();
  await page.getByRole("dialog").getByRole("button", { name: "Close" }).last().click();
  await page.getByRole("heading", { name: "Team documents" }).waitFor();

  const again = new URLSearchParams({ sessionID: "used", authToken: "before" });
  await browser.goto(`${cloud.settings.webAppURL}${routes.credentialCallback}?${again}`);
  await browser.getByText("This sign-in has ended").waitFor();

  // What happens elsewhere is seen as soon as the user looks, and takes nothing away that is being written.
  await button(page, "Edit").click();
  await textbox(page, "Name").fill("All documents");
  await browser.goto(cloud.settings.webAppURL + routes.secrets);
  await browser.waitForTimeout(1100); // so long one looks first
  await remove(browser);
  // Raised by hand, to play the user's return to the application's window.
  await page.evaluate(() => void dispatchEvent(new Event("focus")));
  await page.getByText("No secrets yet").waitFor();
  // Checked after the list has become empty, for only then is it certain that the refresh came
  // through and still left the half-written name alone.
  expect(await textbox(page, "Name").inputValue()).toBe("All documents");
});

test("in a browser the other service has a window of its own, which may be closed too early", async () => {
  const cloud = await startTestCloud();
  const browser = await chromium.launch({ executablePath: process.env["CHROMIUM"] ?? "chromium" });
  // Registered right after the launch, so that a failure further down leaves no browser running.
  onTestFinished(() => browser.close());
  const page = await browser.newPage();
  await page.goto(`${cloud.settings.webAppURL}${routes.signIn}?redirect=${routes.secrets}`);
  await page.waitForTimeout(1100); // so long one looks first
  // The wait starts before the click that opens the popup; started afterwards, it could miss a
  // popup that opens quickly.
  const opening = page.waitForEvent("popup");
  await beginSignIn(page);
  const refused = await opening;
  await button(refused, "Refuse").click();
  await refused.getByText("You have refused").waitFor();
  await refused.close();

  // Starts from a form that is already open, after the refusal as well as after Edit. Both waits
  // begin before the clicks they belong to. The popup must close by itself after Allow, since
  // nothing here closes it.
  const signIn = async () => {
    const openingAgain = page.waitForEvent("popup");
    await button(page, "Sign in with Google").click();
    const popup = await openingAgain;
    const closing = popup.waitForEvent("close");
    await button(popup, "Allow").click();
    await closing;
    await page.getByText("Account Connected").waitFor();
    await page.getByRole("dialog").getByRole("button", { name: "Close" }).last().click();
  };
  await signIn();
  await button(page, "Edit").click(); // to sign in anew
  await signIn();
  await remove(page);
});

/** Deletes the only item. */
async function remove(page: Page): Promise<void> {
  await button(page, "Delete").click();
  // The page and the question both have a Delete button, so this one is looked for inside the
  // dialog.
  await page.getByRole("alertdialog").getByRole("button", { name: "Delete" }).click();
  await page.getByText("No secrets yet").waitFor();
}

async function beginSignIn(page: Page): Promise<void> {
  await button(page, "New Item").click();
  await page.getByText("Credential", { exact: true }).click();
  await button(page, "Next Step").click();
  await textbox(page, "Name").fill("Team documents");
  await button(page, "Sign in with Google").click();
}

/** The files of a folder in which a text stands, in either of the ways in which browsers write texts. */
function filesWith(text: string, folder: string): string[] {
  // In UTF-8 "un" is the bytes 75 6e, in UTF-16LE 75 00 6e 00, so a search for one form would miss
  // the other.
  const forms = [Buffer.from(text), Buffer.from(text, "utf16le")];
  return readdirSync(folder, { recursive: true, encoding: "utf8" }).filter((name) => {
    const file = path.join(folder, name);
    // A file can vanish between the listing and this call; statSync then gives undefined instead
    // of throwing. Folders are in the listing too, and reading one would throw.
    if (!statSync(file, { throwIfNoEntry: false })?.isFile()) return false;
    const content = readFileSync(file);
    return forms.some((form) => content.includes(form));
  });
}
