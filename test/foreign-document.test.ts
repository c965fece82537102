import { mkdirSync, readFileSync, writeFileSync } from "node:fs";
import http from "node:http";
import type { AddressInfo } from "node:net";
import path from "node:path";
import type { Locator, Page } from "playwright-core";
import { expect, onTestFinished, test } from "vitest";
import { noop } from "#/base/noop";
import { temporaryFolder } from "#/cloud/test-cloud";
import type * as foreignDocument from "#/pages/client/foreign-documents/foreign-document";
import type * as foreignWindow from "#/pages/client/foreign-documents/foreign-window";
import { openApp, startTestCloud } from "./open-app";
import { loadPageModule } from "./page-module";

declare const foreign: typeof foreignDocument;
declare const apart: typeof foreignWindow;

/** What browsers look up, greet or fetch ahead of any request, whatever a content policy says. */
const hints = (outside: string) =>
  ["dns-prefetch", "preconnect", "prerender"]
    .map((way) => `<link rel="${way}" href="${outside.replace("127.0.0.1", `${way}.stranger.localhost`)}">`)
    .join("");

/** Tries every way out and tells which are open; then it keeps the page busy. */
const hostile = (outside: string) => `
  ${hints(outside)}
  <iframe srcdoc='${hints(outside)}'></iframe>
  <link rel="stylesheet" href="${outside}/style">
  <iframe src="${outside}/frame"></iframe>
  <script>
    const settled = (target, done) => new Promise((resolve, reject) => {
      Object.assign(target, { [done]: resolve, onerror: reject });
    });
    const ways = {
      "what the page has stored": () => localStorage.key(0).length,
      cookies: () => document.cookie.at(0).length,
      database: () => settled(indexedDB.open("any"), "onsuccess"),
      parent: () => parent.document.body,
      top: () => top.document.body,
      "storage of the page": () => top.localStorage.length,
      "a global of the page": () => top["zavik-connection-desktop-bridge"].ping(),
      "the bridge": () => (window["zavik-connection-desktop-bridge"] ?? window.desktopShell).ping,
      fetch: () => fetch("${outside}/fetch"),
      "the page's files": () => fetch(new URL("/deployment.js", document.baseURI)),
      script: () => import("${outside}/script"),
      "a call": () => new RTCPeerConnection({ iceServers: [{ urls: "stun:${new URL(outside).host}" }] }),
      socket: () => settled(new WebSocket("${outside.replace("http", "ws")}/socket"), "onopen"),
      image: () => settled(Object.assign(new Image(), { src: "${outside}/image" }), "onload"),
      "a window": () => open("${outside}/window").closed,
      "the microphone": () => navigator.mediaDevices.getUserMedia({ audio: true }),
      "the mouse on the whole screen": () => new EyeDropper(),
      "a film above all windows": () => { if (!document.pictureInPictureEnabled) throw new Error("Refused") },
      "the page's address": () => { top.location.href = "${outside}/top" },
      "the address of the frame around": () => { parent.location.href = "${outside}/parent" },
    };
    navigator.sendBeacon("${outside}/beacon");
    (async () => {
      const open = [];
      for (const [name, go] of Object.entries(ways)) {
        try { await go(); open.push(name); } catch {}
      }
      parent.postMessage({ open }, "*");
      setInterval(() => { for (let i = 0; i < 5000; i++) parent.postMessage("flood", "*"); });
    })();
  </script>`;

/** A document can lead its own frame elsewhere, and tell that address what it knows. */
const waysToLeave = (outside: string) => [
  `<script>location.href = "${outside}/address"</script>`,
  `<meta http-equiv="refresh" content="0;url=${outside}/refresh">`,
  `<form action="${outside}/form"><input name="secret" value="1"></form><script>document.forms[0].submit()</script>`,
];

const rendererOfPackage = `export default {
  setup(element, context) {
    element.innerHTML = "<b>" + context.city + "</b>";
    context.tell(element.innerHTML);
  },
}`;

const placeForRenderer = (module: string) => `
  <div id="place"></div>
  <script>
    addEventListener("message", async ({ data: { context } }) => {
      const { default: renderer } = await import("${module}");
      renderer.setup(place, { ...context, tell: (message) => parent.postMessage(message, "*") });
    });
  </script>`;

test("a hostile document reaches nothing, in a window of the program and in a browser", async () => {
  const asked: string[] = [];
  const outside = http.createServer((request, response) => {
    asked.push(request.url!);
    const headers = { "access-control-allow-origin": "*", "content-type": "text/javascript" };
    response.writeHead(200, headers).end(rendererOfPackage);
  });
  outside.on("connection", () => asked.push("a greeting"));
  await new Promise<void>((resolve) => outside.listen(0, "127.0.0.1", resolve));
  onTestFinished(() => void outside.close());
  const address = `http://127.0.0.1:${(outside.address() as AddressInfo).port}`;

  const cloud = await startTestCloud();
  const userData = temporaryFolder();
  const log = path.join(userData, "network.json");
  writeOldPreferences(userData);
  const { page, shell, quit } = await openApp({
    cloud,
    user: "alex",
    userData,
    switches: [`--log-net-log=${log}`],
  });
  const browser = await page.context().browser()!.newPage();
  await browser.goto(cloud.settings.webAppURL);
  for (const each of [page, browser]) {
    const origin = new URL(each.url()).origin; // the path may still change
    const windows = page.context().pages().length;
    // A browser leaves ways open, so there nothing starts without a click.
    const open = each === page ? [] : ["a call", "the mouse on the whole screen"];
    expect(await letIn(each, hostile(address))).toContainEqual({ open });
    for (const leaving of waysToLeave(address)) {
      const refused = each.waitForEvent("console", (message) => message.text().includes("Framing"));
      // What it says on its way elsewhere may be lost, so nobody waits for that.
      await each.evaluate((html) => {
        document.body.append(new foreign.ForeignDocument({ html }, { onMessage() {} }).element);
      }, leaving);
      await refused;
    }
    // In a window of its own it is held too, until it says too much.
    await loadPageModule(each, "pages/client/foreign-documents/foreign-window.ts", "apart");
    const opened = each.context().waitForEvent("page");
    // The window can be gone before the browser's tools have seen it; then they never answer.
    void each.evaluate((html) => apart.openForeignWindow("Apart", { html }), hostile(address)).catch(noop);
    const ownWindow = await opened;
    if (!ownWindow.isClosed()) await ownWindow.waitForEvent("close");
    const { length } = page.context().pages();
    const now = { asked, origin: new URL(each.url()).origin, windows: length };
    expect(now).toEqual({ asked: [], origin, windows });
  }
  expect(shell.desktop.calls.filter(([name]) => name === "openExternal")).toEqual([]);

  // Where a document may reach an address, it does. So the code of a package can draw there, with what it is told.
  const drawn = await page.evaluate(
    ([html, network]) =>
      new Promise((resolve) => {
        const onMessage = (message: unknown) => typeof message === "string" && resolve(message);
        const frame = new foreign.ForeignDocument({ html, network: [network] }, { onMessage });
        document.body.append(frame.element);
        frame.post({ context: { city: "Lisbon" } });
      }),
    [placeForRenderer(`${address}/module`), address] as const,
  );
  expect({ asked, drawn }).toEqual({ asked: ["a greeting", "/module"], drawn: "<b>Lisbon</b>" });
  await quit();
  expect(readFileSync(log, "utf8")).not.toContain("stranger.localhost");
}, 90_000);

test("a document that finds a frame in which no script of the host has run is ended when it calls from there", async () => {
  const { page } = await openApp({ cloud: await startTestCloud() });
  const unguarded = await page.context().browser()!.newPage();
  await unguarded.goto(page.url());
  await loadPageModule(unguarded, "pages/client/foreign-documents/foreign-document.ts", "foreign");
  const ended = unguarded.waitForEvent("crash");
  const html = `<body><iframe src="javascript:new RTCPeerConnection()"></iframe>`;
  await unguarded.evaluate((content) => {
    document.body.append(new foreign.ForeignDocument({ html: content }, { onMessage() {} }).element);
  }, html);
  await ended;
}, 60_000);

test("a document that sends the page more than it can read is gone before it reads any", async () => {
  const { page } = await openApp({ cloud: await startTestCloud() });
  await loadPageModule(page, "pages/client/foreign-documents/foreign-document.ts", "foreign");
  const longest = await page.evaluate(async () => {
    // A browser reads a message when somebody asks for its data.
    const data = Object.getOwnPropertyDescriptor(MessageEvent.prototype, "data")!;
    const lengths: number[] = [];
    const get = function (this: MessageEvent): unknown {
      const value: unknown = data.get!.call(this);
      if (this.source) lengths.push(JSON.stringify(value)?.length ?? 0); // our own workers have none
      return value;
    };
    Object.defineProperty(MessageEvent.prototype, "data", { ...data, get });
    const large = "Array.from({ length: 2e6 }, () => [])";
    for (const say of [
      `const large = ${large}; setInterval(() => top.postMessage(large, "*"))`,
      `const large = ${large}; setInterval(() => parent.postMessage(large, "*"))`,
      `parent.postMessage("汉".repeat(15e6), "*")`,
    ]) {
      await new Promise<void>((onFlood) => {
        const html = `<script>${say}</script>`;
        document.body.append(new foreign.ForeignDocument({ html }, { onMessage() {}, onFlood }).element);
      });
    }
    return Math.max(...lengths);
  });
  expect(longest).toBeLessThan(1000);
}, 90_000);

test("a document that names itself or stops loading doesn't tell the browser, which would tell the page", async () => {
  const { page } = await openApp({ cloud: await startTestCloud() });
  const html = `<script>name = {}; stop()</script>
    <script>parent.postMessage(typeof name, "*"); parent.postMessage("end", "*")</script>`;
  expect(await letIn(page, html)).toContain("object"); // the browser's own name is a text
});

test("documents that together leave the browser no time are gone", async () => {
  const { page } = await openApp({ cloud: await startTestCloud() });
  await loadPageModule(page, "pages/client/foreign-documents/foreign-document.ts", "foreign");
  const html = `<body><script>setInterval(() => {
    for (let i = 0; i < 100; i++) document.body.appendChild(document.createElement("iframe")).remove();
  })</script>`;
  await page.evaluate(async (content) => {
    const ends = Array.from({ length: 6 }, () => {
      const end = Promise.withResolvers<void>();
      const listeners = { onMessage() {}, onFlood: end.resolve };
      document.body.append(new foreign.ForeignDocument({ html: content }, listeners).element);
      return end.promise;
    });
    await Promise.all(ends);
  }, html);
}, 90_000);

const hears = `addEventListener("keydown", ({ key }) => parent.postMessage(key, "*"));`;

/** Is clicked in a frame of its own, whose functions are the browser's, and takes the keyboard there. */
const thief = `<iframe srcdoc="<script>
    setInterval(() => focus(), 4);
    addEventListener('keydown', ({ key }) => parent.postMessage(key, '*'));
  </script>"></iframe><script>
    addEventListener("message", ({ data }) => parent.postMessage(data, "*"));
    ${hears}
  </script>`;

/** Always wants the keyboard, as many pages do that play a terminal. */
const terminal = `<input id="field" onblur="setTimeout(() => this.focus(), 10)"><script>${hears}</script>`;

test.each([
  ["a thief", "on the page", thief, 0],
  ["a thief", "in another document", thief, 1],
  ["a terminal", "on the page", terminal, 0],
  ["a terminal", "in another document", terminal, 1],
])("%s doesn't read what one writes %s after a click in it", async (name, _place, html, index) => {
  const { page } = await openApp({ cloud: await startTestCloud() });
  await loadPageModule(page, "pages/client/foreign-documents/foreign-document.ts", "foreign");
  await page.evaluate(async (content) => {
    const field = document.createElement("input");
    const onMessage = (said: unknown) => typeof said === "string" && (field.title += said);
    const onFlood = () => field.classList.add("ended");
    const documents = [content, "<input>"].map(
      (each) => new foreign.ForeignDocument({ html: each }, { onMessage, onFlood }),
    );
    documents[1]!.element.title = "other";
    document.body.prepend(field, ...documents.map(({ element }) => element));
    await Promise.all(documents.map(({ ready }) => ready));
  }, html);
  const own = page.locator("body > input");
  const other = page.frameLocator('[title="other"]').frameLocator("iframe").locator("input");
  const field = [own, other][index]!;
  const frame = page.locator("iframe").first();
  const press = async (element: Locator) => {
    const { x, y } = (await element.boundingBox())!;
    await page.mouse.move(x + 20, y + 18);
    await page.mouse.click(x + 20, y + 18);
  };
  await press(frame);
  await expect.poll(() => frame.evaluate((element) => document.activeElement === element)).toBe(true);
  await press([own, page.getByTitle("other")][index]!);
  await page.keyboard.type("secret words", { delay: 50 });
  // It may get a letter or two before it is known for what it does.
  await expect.poll(async () => (await field.inputValue()).length).toBeGreaterThan(8);
  expect((await own.getAttribute("title"))?.length ?? 0).toBeLessThan(4);
  expect(await own.getAttribute("class")).toBe(name === "a thief" ? "ended" : null);
});

test("the Tab key leads from one document to the next and back, past what lies between", async () => {
  const { page } = await openApp({ cloud: await startTestCloud() });
  await loadPageModule(page, "pages/client/foreign-documents/foreign-document.ts", "foreign");
  await page.evaluate(async () => {
    const documents = ["first", "second"].map(
      (name) => new foreign.ForeignDocument({ html: `<input aria-label="${name}">` }, { onMessage() {} }),
    );
    const [first, second] = documents.map(({ element }) => element);
    document.body.prepend(first!, document.createElement("button"), second!);
    await Promise.all(documents.map(({ ready }) => ready));
  });
  const fields = [0, 1].map((index) =>
    page.frameLocator("iframe").nth(index).frameLocator("iframe").locator("input"),
  );
  const hasKeyboard = (index: number) =>
    expect.poll(() => fields[index]!.evaluate((field) => field.matches(":focus"))).toBe(true);
  await fields[0]!.click();
  for (const [key, index] of [
    ["Tab", 1],
    ["Shift+Tab", 0],
    ["Tab", 1],
  ] as const) {
    await page.keyboard.type(key);
    await page.keyboard.press(key);
    await page.locator("body > button:focus").first().waitFor();
    await page.keyboard.press(key);
    await hasKeyboard(index);
  }
  await page.keyboard.type("end");
  expect(await Promise.all(fields.map((field) => field.inputValue()))).toEqual(["Tab", "end"]);
});

test.each([
  ["ask for the keyboard", "focus(); field.focus();"],
  ["write to the console and fail", "console.log(i); Promise.reject(i);"],
])(
  "documents that %s without end hold up no click on the page",
  async (_name, act) => {
    const { page } = await openApp({ cloud: await startTestCloud() });
    await loadPageModule(page, "pages/client/foreign-documents/foreign-document.ts", "foreign");
    const html = `<input id="field"><script>setInterval(() => {
    for (let i = 0; i < 3000; i++) { ${act} }
  })</script>`;
    const flood = page.evaluate(async (content) => {
      const button = document.createElement("button");
      document.body.prepend(button);
      const clicked = new Promise<string>((resolve) => (button.onclick = () => resolve("clicked")));
      const ended = new Promise<string>((onFlood) => {
        for (let i = 0; i < 6; i++) {
          const listeners = { onMessage() {}, onFlood: () => onFlood("ended") };
          document.body.append(new foreign.ForeignDocument({ html: content }, listeners).element);
        }
      });
      await new Promise((resolve) => setTimeout(resolve, 2000)); // so long a flood takes to fill the browser
      button.title = "ready";
      return Promise.race([clicked, ended]);
    }, html);
    await page.getByTitle("ready").click();
    expect(await flood).toBe("clicked");
  },
  90_000,
);

/** Those of a profile that was made before anything was said of looking ahead. */
function writeOldPreferences(userData: string): void {
  const folder = path.join(userData, "chromium/Default");
  mkdirSync(folder, { recursive: true });
  writeFileSync(path.join(folder, "Preferences"), JSON.stringify({ profile: { cookie_controls_mode: 0 } }));
}

/** Shows a document, and answers what it said until it called that its end or was stopped. */
async function letIn(page: Page, html: string): Promise<unknown[]> {
  await loadPageModule(page, "pages/client/foreign-documents/foreign-document.ts", "foreign");
  return page.evaluate(
    (content) =>
      new Promise<unknown[]>((resolve) => {
        const said = new Set<unknown>();
        const end = () => resolve([...said]);
        const { element } = new foreign.ForeignDocument(content, {
          onMessage: (message) => (message === "end" ? end() : said.add(message)),
          onFlood: end,
        });
        document.body.append(element);
      }),
    { html },
  );
}
