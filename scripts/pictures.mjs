// `npm run pictures`: takes the pictures of README.md anew, in a window and a cloud of their own.
import fs from "node:fs";
import os from "node:os";
import path from "node:path";
import { chromium } from "playwright-core";
import { build } from "./build.mjs";
import { needChromium } from "./chromium.mjs";
import { joinCloud } from "./local-cloud.mjs";
import { openWindow } from "./open-window.mjs";
import { root } from "./root.mjs";

const home = fs.mkdtempSync(path.join(os.tmpdir(), "zavik-ai-pictures-"));
Object.assign(process.env, { HOME: home, USERPROFILE: home, CHROMIUM: needChromium() });
// With port 0 Chromium takes a free port and writes it into its profile, where findPage() reads
// it.
process.argv.push(`--user-data-dir=${home}`, "--remote-debugging-port=0", "--headless");

build("cloud", "host", "pages");
/**
 * Not awaited here: the promise settles when the window has closed, and the pictures are taken
 * before that.
 */
const closed = openWindow(await joinCloud());
const page = await findPage();
page.setDefaultTimeout(60_000);
await page.setViewportSize({ width: 1280, height: 800 });
await page.getByRole("button", { name: "Login / Register" }).click();
const sender = page.getByPlaceholder("Describe your request here…");

await say(sender, "Plan a weekend in Kyoto for two people who like to walk");
await takePicture("conversation");

await page.evaluate(() => localStorage.setItem("zavik-web-experimental", "true"));
// The setting is in localStorage before the page loads again, so that the page starts with it.
await page.reload();
await page.getByRole("button", { name: "New Chat" }).click();
await say(sender, "How do I make a good cup of tea?");
await page.getByRole("button", { name: "Make a workflow of this" }).click();
const composer = page.getByPlaceholder("Describe the workflow you want to build...");
await composer.waitFor();
// The button has already asked for an answer, so there is nothing to type before this wait.
await answer();
await say(composer, "Translate it into French");
await takePicture("workflow");

process.kill(process.pid, "SIGTERM"); // closes the window
const code = await closed;
// Only after the window has closed, since the browser's profile lies in this folder.
fs.rmSync(home, { recursive: true, force: true });
process.exit(code);

/** The window has a page once the browser says where to find it. */
async function findPage() {
  const file = path.join(home, "chromium/DevToolsActivePort");
  while (!fs.existsSync(file)) await new Promise((resolve) => setTimeout(resolve, 100));
  // The port stands alone on the first line; what follows it isn't needed.
  const [port] = fs.readFileSync(file, "utf8").split("\n");
  const browser = await chromium.connectOverCDP(`http://127.0.0.1:${port}`);
  return browser.contexts()[0].pages()[0];
}

async function say(place, text) {
  await place.fill(text);
  await place.press("Enter");
  await answer();
}

async function answer() {
  const stop = page.getByRole("button", { name: "Stop" });
  // The button has to appear first. Waiting only for its absence would succeed at once, before the
  // answer has begun.
  await stop.waitFor();
  await stop.waitFor({ state: "detached", timeout: 120_000 });
}

async function takePicture(name) {
  // Pictures still being loaded would be missing, and a running animation would make each picture
  // differ.
  await page.waitForLoadState("networkidle");
  await page.screenshot({ path: path.join(root, "pictures", `${name}.png`), animations: "disabled" });
}
