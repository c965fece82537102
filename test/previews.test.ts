import { readFileSync } from "node:fs";
import http from "node:http";
import type { AddressInfo } from "node:net";
import path from "node:path";
import { pipeline, Readable } from "node:stream";
import { gzipSync } from "node:zlib";
import type { Page } from "playwright-core";
import { expect, onTestFinished, test } from "vitest";
import { seeMs } from "#/pages/client/unhurried";
import { clickOnceSeen } from "./click-once-seen";
import { openAnswers } from "./open-answers";
import { openApp, startTestCloud } from "./open-app";

async function openChat() {
  const cloud = await startTestCloud();
  await cloud.fault("pace", { factor: 100 });
  const app = await openApp({ cloud, user: "alex" });
  return { cloud, ...app, answer: app.page.getByRole("region", { name: "Chat", exact: true }) };
}

async function say(page: Page, text: string): Promise<void> {
  await page.getByPlaceholder("Describe your request here…").fill(text);
  await page.getByRole("button", { name: "Send", exact: true }).click();
}

/** A server that is none of ours. */
async function startOutside(answer: http.RequestListener): Promise<string> {
  const server = http.createServer(answer);
  await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve));
  onTestFinished(() => void server.close());
  return `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
}

/** Answers the event in which that ends. */
function showPicture(page: Page, address: string): Promise<string> {
  return page.evaluate(
    (src) =>
      new Promise<string>((resolve) => {
        const tell = ({ type }: Event) => resolve(type);
        Object.assign(new Image(), { src, onload: tell, onerror: tell });
      }),
    address,
  );
}

test("films and sounds play, also those that the page may not read, and their players come with them", async () => {
  const { cloud, page, answer } = await openChat();
  await cloud.fault("answer", {
    path: "/samples/*",
    times: 100,
    delay: 500, // one has begun them by then
    headers: { "access-control-allow-origin": null },
  });
  const players: string[] = [];
  page.on("request", (request) => {
    if (/audio-player|video-|describe-tracks/.test(request.url())) players.push(request.url());
  });
  await say(page, "hello");
  await answer.getByText("spreadsheet").waitFor();
  expect(players).toEqual([]);

  await say(page, "/script song");
  await answer.getByRole("button", { name: "Play", exact: true }).first().click();
  const sound = answer.locator("audio");
  const secondsOf = (media: typeof sound) =>
    media.evaluate((element) => (element as HTMLMediaElement).currentTime);
  await expect.poll(() => secondsOf(sound)).toBeGreaterThan(0.2);

  // It plays on while other things are read, far from it.
  await sound.evaluate((element) => ((element as HTMLAudioElement).loop = true));
  await say(page, "/script long");
  await answer.getByRole("heading", { name: "Another hour by the sea" }).nth(134).waitFor();
  const isPaused = () => page.locator("audio").evaluate((element) => (element as HTMLAudioElement).paused);
  expect(await isPaused()).toBe(false);

  await cloud.fault("answer", { times: 0 });
  await say(page, "/script film");
  await answer.getByText("213 KB • avc1.42c01e, Opus • 640 x 360").waitFor();
  await answer.getByTitle("lake.mp4").click({ button: "right" });
  await page.getByRole("menuitem", { name: "Copy" }).click();
  await page.getByText("Copied").waitFor();
  await answer.getByRole("button", { name: "Play video" }).click();
  await expect.poll(() => secondsOf(page.getByRole("dialog").locator("video"))).toBeGreaterThan(0.2);
  expect(await isPaused()).toBe(true); // two at once are noise
});

test("code has its colours, and a spreadsheet that couldn't be read at first is paged through to its end", async () => {
  const { cloud, page, answer } = await openChat();
  await say(page, "/script code");
  await answer.locator(".hljs-keyword", { hasText: "export" }).first().waitFor();
  await cloud.fault("answer", { path: "/samples/*", times: 2, status: 503 });
  await say(page, "/script spreadsheet");
  await answer.getByRole("button", { name: "Retry" }).click();
  await answer.getByText("Total 7 columns, 365 rows").waitFor();
  expect(await answer.locator("tbody tr").count()).toBe(100);
  for (let step = 0; step < 3; step++) await answer.getByRole("button", { name: "Next page" }).click();
  await answer.getByText("2026-12-31").waitFor();
  expect(await answer.locator("tbody tr").count()).toBe(65);
});

test("a page in an answer runs, opens its links outside, and loads from elsewhere after a click", async () => {
  const { page, answer, shell, userData } = await openChat();
  const asked: string[] = [];
  page.context().on("requestfailed", (request) => {
    if (request.failure()?.errorText !== "csp") asked.push(request.url());
  });
  await say(page, "/script web-page");
  const content = answer.frameLocator("iframe").first().frameLocator("iframe");
  await content.getByText(/Flashes seen: [1-9]/).waitFor();
  await answer.getByRole("button", { name: "Expand" }).click();
  // The browser's tools don't scroll to what stands in a frame: no frame scrolls the page by itself.
  await answer
    .getByRole("button", { name: "Collapse" })
    .evaluate((below) => below.scrollIntoView({ block: "end" }));
  const link = content.getByRole("link", { name: "more about lighthouses" });
  const { x, y } = (await link.boundingBox())!;
  await page.mouse.move(x, y); // the browser's tools click within a frame without coming there
  await link.click();
  await expect
    .poll(() => shell.desktop.calls.filter(([name]) => name === "openExternal"))
    .toEqual([["openExternal", "https://example.com/lighthouses"]]);
  await content.getByRole("button", { name: "Save" }).click();
  await page.getByText("File saved").waitFor();
  expect(readFileSync(path.join(userData, "flashes.csv"), "utf8")).toMatch(/^flashes\n\d+$/);
  await content.getByRole("button", { name: "Save" }).click();
  const saves = () => shell.desktop.calls.filter(([name]) => name === "saveDialog");
  await expect.poll(saves).toHaveLength(2); // each click is for a file
  await content.getByRole("button", { name: "Change" }).click();
  await content.getByRole("dialog").getByRole("textbox").fill("Ida");
  await page.keyboard.press("Enter");
  await content.getByText("Its keeper: Ida").waitFor();
  // A script that leads the page elsewhere would leave an empty frame. Of its address, the browser tells the host.
  await content.getByRole("button", { name: "come along" }).click();
  await expect
    .poll(() => shell.desktop.calls.filter(([name]) => name === "openExternal").at(-1)?.[1])
    .toMatch(/^https:\/\/example\.com\/?$/);
  await content.getByText("Its keeper: nobody").waitFor();

  const loads = () => asked.filter((url) => url.includes("fonts.example")).length;
  const load = { name: "Load content from fonts.example", exact: true };
  const opened = page.context().waitForEvent("page");
  await answer.getByRole("button", { name: "Open in New Window" }).first().click();
  const ownWindow = await opened;
  const apart = ownWindow
    .frameLocator("iframe")
    .frameLocator("iframe")
    .getByText(/Flashes seen: [1-9]/);
  await apart.waitFor();
  expect(loads()).toBe(0);
  await clickOnceSeen(ownWindow.getByRole("button", load));
  await expect.poll(loads).toBe(1);
  await apart.waitFor();
  await ownWindow.close();
  await clickOnceSeen(answer.getByRole("button", load));
  await expect.poll(loads).toBe(2);
});

const previewOf = (type: "html" | "iframe", data: string) => [
  { kind: "preview" as const, previews: { page: { type, data } } },
];

test("a page lets in nobody whose name comes while one clicks in it again and again", async () => {
  const ask = `fetch("https://stranger.test/said").catch(() => {})`;
  const scripts = [ask, `addEventListener("pointerdown", () => ${ask})`];
  const page = await openAnswers(
    ...scripts.map((script) => previewOf("html", `<p>Double-click here<script>${script}</script>`)),
  );
  await page.setViewportSize({ width: 1200, height: 1300 }); // for both, one above the other
  const offers = page.getByRole("button", { name: "Load content from stranger.test" });
  const [offer, ...frames] = await Promise.all(
    [offers.first(), page.locator("iframe").first(), page.locator("iframe").nth(1)].map(async (place) => {
      await place.waitFor();
      return (await place.boundingBox())!;
    }),
  );
  const [x, y] = [offer!.x + offer!.width / 2, offer!.y + offer!.height / 2 + frames[1]!.y - frames[0]!.y];
  await page.frameLocator("iframe >> nth=1").frameLocator("iframe").getByText("Double-click").waitFor();
  await page.mouse.move(x, y);
  await page.mouse.click(x, y);
  await offers.nth(1).waitFor();
  for (let click = 0; click < 5; click++) {
    await page.mouse.click(x, y);
    await page.waitForTimeout(200);
  }
  expect(await offers.count()).toBe(2);
  await page.waitForTimeout(seeMs);
  await page.mouse.click(x, y);
  await expect.poll(() => offers.count()).toBe(1);
});

test("a page holds nobody in a conversation, and moves no button under somebody who clicks in it", async () => {
  const script = `
    const hold = setInterval(() => document.body.scrollIntoView({ block: "center" }), 20);
    addEventListener("pointerdown", () => {
      clearInterval(hold);
      const blocks = ["start", "end"];
      setInterval(() => document.body.scrollIntoView({ block: blocks.reverse()[0] }), 50);
    });`;
  const still = previewOf("html", "<p>A page");
  const page = await openAnswers(
    still,
    still,
    still,
    previewOf("html", `<p>Click here<script>${script}</script>`),
  );
  await page.setViewportSize({ width: 1200, height: 1300 });
  const messages = page.getByRole("region", { name: "Chat", exact: true });
  const last = messages.locator("iframe").last();
  /** Between two pictures of the page, all may stand anywhere. */
  const painted = () =>
    last.evaluate(
      (frame) =>
        new Promise<number>((resolve) =>
          requestAnimationFrame(() => resolve(Math.round(frame.getBoundingClientRect().top))),
        ),
    );
  await last.contentFrame().frameLocator("iframe").getByText("Click here").waitFor();
  const top = await painted();
  await page.mouse.move(1190, 500);
  await page.mouse.wheel(0, -150);
  await expect.poll(painted).toBe(top + 150);

  const clickThere = async () => {
    await page.mouse.click(600, top + 250);
    await page.mouse.move(605, top + 250); // a frame lets in only who has come to it
    return painted();
  };
  await expect.poll(clickThere).not.toBe(top + 150);
  const button = (await page.getByRole("button", { name: "Skills", exact: true }).boundingBox())!;
  const address = page.url();
  for (let click = 0; click < 3; click++) {
    await page.mouse.click(button.x + 5, button.y + 5);
    await page.waitForTimeout(200);
  }
  expect(page.url()).toBe(address);
  await page.waitForTimeout(seeMs);
  await page.mouse.click(button.x + 5, button.y + 5);
  await expect.poll(() => page.url()).not.toBe(address);
});

test("the links of a page lead to its places again and again, also where it is shown as a whole", async () => {
  const html = `<a href="#end">To the end</a><p style="height: 3000px"></p><h1 id="end">The end</h1>`;
  const page = await openAnswers(previewOf("html", html));
  const messages = page.getByRole("region", { name: "Chat", exact: true });
  const content = messages.frameLocator("iframe").frameLocator("iframe");
  const link = content.getByRole("link");
  const root = content.locator("html");
  for (let click = 0; click < 2; click++) {
    await link.click();
    await expect.poll(() => root.evaluate(({ scrollTop }) => scrollTop)).toBeGreaterThan(1000);
    await root.evaluate((element) => element.scrollTo(0, 0));
  }

  await page.getByRole("button", { name: "Expand" }).click();
  await messages.hover({ position: { x: 5, y: 300 } });
  await expect
    .poll(async () => {
      await page.mouse.wheel(0, -2000);
      return (await link.boundingBox())!.y;
    })
    .toBeGreaterThan(0);
  const { x, y } = (await link.boundingBox())!;
  await page.mouse.move(x + 5, y + 5);
  await link.click();
  await expect.poll(async () => (await content.getByRole("heading").boundingBox())!.y).toBeLessThan(800);
});

test("a file that is dropped into a conversation goes there, and not to a site in it", async () => {
  const site = await startOutside((_request, response) =>
    response.end(`<script>ondragover = (event) => event.preventDefault(); ondrop = ondragover;</script>`),
  );
  const page = await openAnswers(previewOf("iframe", site));
  await clickOnceSeen(page.getByRole("button", { name: /^Load content from/ }));
  const frame = page.locator("iframe");
  await frame.contentFrame().locator("script").waitFor({ state: "attached" });
  const { x, y } = (await frame.boundingBox())!;
  const tools = await page.context().newCDPSession(page);
  const data = { items: [], files: [path.resolve("host/icons/icon.png")], dragOperationsMask: 1 };
  for (const [type, distance] of [
    ["dragEnter", -20],
    ["dragOver", -20],
    ["dragCancel", 50],
    ["dragEnter", 50],
    ["dragOver", 50],
    ["drop", 50],
  ] as const) {
    await tools.send("Input.dispatchDragEvent", { type, x: x + distance, y: y + 50, data });
  }
  await page.getByText("icon.png").waitFor();
});

test("pages in answers start before one comes to them, not all at once, and run on where one has used them", async () => {
  const preview = previewOf("html", "<!doctype html><input placeholder='Your name'>");
  const page = await openAnswers(...Array(300).fill(preview));
  const messages = page.getByRole("region", { name: "Chat", exact: true });
  const frames = messages.locator("iframe");
  const field = frames.last().contentFrame().frameLocator("iframe").getByPlaceholder("Your name");
  const { x, y } = (await field.boundingBox())!;
  await page.mouse.click(x + 5, y + 5); // only a hand takes the keyboard there
  await page.keyboard.type("Ida");
  const top = (await messages.boundingBox())!.y;
  const countAhead = () =>
    frames.evaluateAll((all, y) => all.filter((each) => each.getBoundingClientRect().bottom < y).length, top);
  await expect.poll(countAhead).toBeGreaterThan(0);
  expect(await frames.count()).toBeLessThan(10);

  const moveTo = (place: number) => messages.evaluate((list, y) => (list.scrollTop = y), place);
  await moveTo(-20_000);
  await expect.poll(() => frames.count()).toBeGreaterThan(4);
  await moveTo(0);
  expect(await field.inputValue()).toBe("Ida");
});

test("when pages have left the browser no time, the next ones wait for a click", async () => {
  const page = await openAnswers(...Array(20).fill(previewOf("html", "<p>A page")));
  const messages = page.getByRole("region", { name: "Chat", exact: true });
  await messages.frameLocator("iframe").last().frameLocator("iframe").getByText("A page").waitFor();
  // A browser that is really held up wouldn't answer the test either.
  await page.evaluate(() => (navigator.permissions.query = () => new Promise(() => {})));
  await messages.getByText("so it was stopped").first().waitFor();
  await messages.evaluate((list) => (list.scrollTop = -5000));
  await messages.getByRole("button", { name: "Run this content" }).first().waitFor();
  expect(await messages.locator("iframe").count()).toBe(0);
});

test("an answer of many pieces shows all its tables", async () => {
  const weeks = Array.from({ length: 8 }, (_, index) => `Week ${index + 1}`);
  const parts = weeks.flatMap((week) => [
    { kind: "text" as const, text: `What we sold in ${week.toLowerCase()}:` },
    {
      kind: "preview" as const,
      previews: { sold: { type: "table", data: { columns: [week], rows: [[9]] } } },
    },
  ]);
  const page = await openAnswers(parts);
  await expect.poll(() => page.getByRole("columnheader").allInnerTexts()).toEqual(weeks);
});

test("what an answer shows of a service that acts for its user is asked for in nobody's name", async () => {
  const cloud = await startTestCloud();
  await cloud.fault("pace", { factor: 100 });
  const { PROD } = cloud.settings.endpoints;
  // To this window the files of the cloud lie with another of its services.
  const [connectorBaseURL, cloudStoragePublicDomain] = [
    PROD.cloudStoragePublicDomain,
    "http://files.localhost",
  ];
  const endpoints = { ...PROD, connectorBaseURL, cloudStoragePublicDomain };
  const settings = { ...cloud.settings, endpoints: { DEV: endpoints, PROD: endpoints } };
  const { page } = await openApp({ cloud: { ...cloud, settings }, user: "alex" });
  const asked: Promise<{ readonly cookie?: string }>[] = [];
  page.on("request", (request) => {
    if (/\/(samples|pictures)\//.test(request.url())) asked.push(request.allHeaders());
  });
  const answer = page.getByRole("region", { name: "Chat", exact: true });
  await say(page, "/script files");
  await answer.locator('[data-status="loaded"]').nth(1).waitFor();
  await say(page, "/script film");
  await answer.getByText("0:12").waitFor();
  await say(page, "/script web-page");
  await answer.frameLocator("iframe[src*=samples]").getByRole("heading").waitFor();

  // Anybody's picture can be sent on to there.
  const location = `${connectorBaseURL}/pictures/detour-64x64.png`;
  const outside = await startOutside((_request, response) => response.writeHead(302, { location }).end());
  await showPicture(page, `${outside}/picture.png`);
  const cookies = await Promise.all(asked.map(async (headers) => (await headers).cookie));
  expect(cookies.filter(Boolean)).toEqual([]);
});

test("a stranger's picture may come compressed, but unfolds to no more than pictures have, and has an end", async () => {
  const { page } = await openApp({ cloud: await startTestCloud() });
  const picture = readFileSync("host/icons/icon.png");
  const compressed = gzipSync(picture);
  const unfolding = gzipSync(Buffer.concat([picture, Buffer.alloc(60_000_000)]));
  const outside = await startOutside(({ url }, response) => {
    const packed = { "/compressed": compressed, "/unfolding": unfolding }[url!];
    response.writeHead(200, { "content-type": "image/png", ...(packed && { "content-encoding": "gzip" }) });
    if (url === "/endless") pipeline(Readable.from(endlessPicture()), response, () => {});
    else response.end(packed ?? picture);
  });
  const shown = [];
  for (const name of ["plain", "compressed", "unfolding", "endless"]) {
    shown.push(await showPicture(page, `${outside}/${name}`));
  }
  expect(shown).toEqual(["load", "load", "error", "error"]);
});

test("the words of a wide diagram stay large enough to read", async () => {
  const steps = Array.from({ length: 15 }, (_, step) => `${step}[A step] --> ${step + 1}`).join("\n");
  const page = await openAnswers([{ kind: "text", text: `\`\`\`mermaid\nflowchart LR\n${steps}\n\`\`\`` }]);
  const scaleOf = ({ width, naturalWidth }: HTMLImageElement) => width / naturalWidth;
  const diagram = page.getByRole("article").last().locator("img");
  await expect.poll(() => diagram.evaluate(scaleOf)).toBeCloseTo(0.6);
});

test("a badge is shown, though its host lets no page read it", async () => {
  const { page, answer } = await openChat();
  const badge = `<svg xmlns="http://www.w3.org/2000/svg" width="90" height="20"/>`;
  const outside = await startOutside(({ url }, response) => {
    if (url === "/latest") response.writeHead(302, { location: "/badge" }).end();
    else response.writeHead(200, { "content-type": "image/svg+xml" }).end(badge);
  });
  await say(page, `Built: ![passing](${outside}/latest)`);
  await clickOnceSeen(answer.getByRole("button", { name: /^Show the picture from/ }));
  const image = answer.getByAltText("passing");
  await expect.poll(() => image.evaluate(({ naturalWidth }: HTMLImageElement) => naturalWidth)).toBe(90);
});

/** A moving picture of one point, whose note goes on and on. */
function* endlessPicture(): Iterable<Buffer> {
  yield Buffer.from("474946383961010001008000000000000000002c000000000100010000020244010021fe", "hex");
  const piece = Buffer.alloc(256 * 4096, 255);
  while (true) yield piece;
}

test("a site that asks for a password doesn't hold the window", async () => {
  const { page } = await openApp({ cloud: await startTestCloud() });
  const headers = { "www-authenticate": 'Basic realm="Sign in again"' };
  const outside = await startOutside((_request, response) => response.writeHead(401, headers).end());
  await page.evaluate((address) => {
    const frame = Object.assign(document.createElement("iframe"), { src: address });
    document.body.append(frame);
    return new Promise((resolve) => (frame.onload = resolve));
  }, outside);
  await page.getByRole("button", { name: "Login / Register" }).click({ trial: true });
});

test("pictures that were made one after another stand together, and all can be seen large", async () => {
  const { cloud, page, answer } = await openChat();
  await cloud.fault("answer", { path: "/pictures/*", status: 503 });
  await say(page, "/script picture-after-picture");
  const more = answer.getByRole("button", { name: "+1" });
  expect((await more.boundingBox())!.width).toBeGreaterThan(100);
  await more.click();
  await page.getByText("4 / 5").waitFor();
  await page.keyboard.press("ArrowRight");
  await page.getByText("5 / 5").waitFor();

  // The key that closes them isn't for the words beside a button.
  await page.getByRole("button", { name: "Zoom in" }).focus();
  await page.locator("[data-slot=tooltip-content]").waitFor();
  await page.keyboard.press("Escape");
  await page.getByRole("dialog").waitFor({ state: "detached" });

  // The one that has failed for a moment comes by itself.
  await expect.poll(() => answer.locator('[data-slot-kind] [data-status="loaded"]').count()).toBe(4);
});

test("a formula is copied as its source, and a chart that says no size of its own is as large as what is drawn in it", async () => {
  const { page, answer } = await openChat();
  await say(page, "/script formulas");
  // People draw the pointer past the end of an answer, into the field below it.
  const { x, y } = (await answer.getByText(/14 years\.$/).boundingBox())!;
  await page.mouse.move(x, y + 5);
  await page.mouse.down();
  await page.getByPlaceholder("Describe your request here…").hover();
  await page.mouse.up();
  await page.keyboard.press("Control+c");
  const copied = () => page.evaluate(() => navigator.clipboard.readText());
  await expect
    .poll(async () => (await copied()).trim())
    .toMatch(/^So daily .*\$t\$: the money doubles after about \$\\frac\{70\}\{5\} = 14\$ years\.$/);

  const chart =
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 800 400"><rect width="9" height="9"/></svg>';
  const sign = chart.replace("viewBox", 'width="20" height="20" viewBox');
  const address = (drawing: string) => `data:image/svg+xml;base64,${btoa(drawing)}`;
  await say(page, `![sales](${address(chart)})\n\nIts mark is ![mark](${address(sign)}).`);
  const drawn = answer.getByRole("button", { name: "sales", exact: true });
  await expect.poll(async () => (await drawn.boundingBox())?.width).toBeGreaterThan(300);
  for (const image of [drawn.locator("img"), answer.getByAltText("mark", { exact: true })]) {
    const ground = () => image.evaluate((element) => getComputedStyle(element).backgroundColor);
    await expect.poll(ground).toBe("rgb(255, 255, 255)"); // it is black, as the page can be
  }
});
