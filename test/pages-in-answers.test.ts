/*
 * Tests how pages and sites shown in answers behave in a real browser: what they may load, how
 * they scroll, and when clicks near them count. Most tests put made-up previews into a
 * conversation with openAnswers; the first runs a scripted answer in the whole application. A page
 * stands two frames deep, hence the repeated frameLocator calls. Several tests need real mouse
 * positions, so they measure first and then click by coordinates, and a change of layout or window
 * size can break them. Waits of seeMs stand for the time somebody needs to see what has appeared.
 */
import { readFileSync } from "node:fs";
import path from "node:path";
import { expect, test } from "vitest";
import { seeMs } from "#/pages/client/unhurried";
import { clickOnceSeen } from "./click-once-seen";
import { openAnswers } from "./open-answers";
import { openApp, startTestCloud } from "./open-app";
import { openChat } from "./open-chat";
import { say } from "./say";
import { startOutside } from "./start-outside";

/**
 * Makes the parts of one answer, holding a single preview. For "html" the data is the markup
 * itself, for "iframe" the address of a site.
 */
const previewOf = (type: "html" | "iframe", data: string) => [
  { kind: "preview" as const, previews: { page: { type, data } } },
];

test("a page in an answer runs, opens its links outside, and loads from elsewhere after a click", async () => {
  const { page, answer, shell, userData } = await openChat();
  const asked: string[] = [];
  // Requests that the content policy stops fail with "csp" and are left out. What remains was
  // really sent for, even though nothing came back.
  page.context().on("requestfailed", (request) => {
    if (request.failure()?.errorText !== "csp") asked.push(request.url());
  });
  await say(page, "/script web-page");
  const content = answer.frameLocator("iframe").first().frameLocator("iframe");
  // At least one flash shows that the page's script runs, not just that its markup is there.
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
  // The earlier link is also among the calls, so only the latest address is compared.
  await expect
    .poll(() => shell.desktop.calls.filter(([name]) => name === "openExternal").at(-1)?.[1])
    .toMatch(/^https:\/\/example\.com\/?$/);
  await content.getByText("Its keeper: nobody").waitFor();

  // The count follows each permission: 0 after the page has opened in its own window, 1 after the
  // click there, and 2 only after another click in the answer. Allowing it in one place doesn't
  // allow it in the other.
  const loads = () => asked.filter((url) => url.includes("fonts.example")).length;
  const load = { name: "Load content from fonts.example", exact: true };
  // The wait begins before the click, or the event for the new window could be missed.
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

test("a page lets in nobody whose name comes while one clicks in it again and again", async () => {
  const ask = `fetch("https://stranger.test/said").catch(() => {})`;
  // The first page asks as it loads, so its offer can be measured in advance. The second asks when
  // it is pressed, so its offer appears in the middle of somebody's clicking.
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
  // Where the second offer will appear: the middle of the first, moved down by the distance
  // between the two frames. With an offer at y 100 that is 30 high, and frames at 140 and 540, y
  // is 100 + 15 + 400 = 515. This holds as long as both answers are laid out alike.
  const [x, y] = [offer!.x + offer!.width / 2, offer!.y + offer!.height / 2 + frames[1]!.y - frames[0]!.y];
  await page.frameLocator("iframe >> nth=1").frameLocator("iframe").getByText("Double-click").waitFor();
  await page.mouse.move(x, y);
  await page.mouse.click(x, y);
  await offers.nth(1).waitFor();
  // The offer now lies under the pointer. Clicks in quick succession must not press it, so both
  // offers are still there afterwards.
  for (let click = 0; click < 5; click++) {
    await page.mouse.click(x, y);
    await page.waitForTimeout(200);
  }
  expect(await offers.count()).toBe(2);
  // After a pause without clicks, the same click at the same point counts, and one of the two
  // offers goes.
  await page.waitForTimeout(seeMs);
  await page.mouse.click(x, y);
  await expect.poll(() => offers.count()).toBe(1);
});

test("a page holds nobody in a conversation, and moves no button under somebody who clicks in it", async () => {
  // Until it is pressed, the page pulls itself to the middle every 20 ms. From then on it swings
  // between its two ends every 50 ms: reverse() changes the array in place, so the first item is
  // "end", then "start", then "end" again.
  const script = `
    const hold = setInterval(() => document.body.scrollIntoView({ block: "center" }), 20);
    addEventListener("pointerdown", () => {
      clearInterval(hold);
      const blocks = ["start", "end"];
      setInterval(() => document.body.scrollIntoView({ block: blocks.reverse()[0] }), 50);
    });`;
  // The pages that do nothing fill the conversation above the last one, so that there is something
  // to scroll.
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
  // Turning the wheel up by 150 moves the last frame down by as much. A shift of 150 counts as 1
  // turn and 300 as 2; any other result means that the page has moved the conversation itself.
  await page.mouse.wheel(0, -150);
  /** How far it has gone. A busy browser may add a turn twice. */
  const turnsOfWheel = async () => Math.round(((await painted()) - top) / 150);
  await expect.poll(turnsOfWheel).toBeOneOf([1, 2]);

  const clickThere = async () => {
    await page.mouse.click(600, top + 350);
    await page.mouse.move(605, top + 350); // a frame lets in only who has come to it
    return turnsOfWheel();
  };
  // Once somebody has clicked in it, the page may scroll the conversation. Each try clicks again,
  // until the frame stands somewhere other than the wheel left it.
  await expect.poll(clickThere).not.toBeOneOf([1, 2]);
  // The button is measured now, and then clicked by coordinates, as by a hand that keeps clicking
  // while things move. The address shows whether a click got through: it stays the same during the
  // quick clicks, and changes with the one after the pause.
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
  // The tall paragraph puts the target far below the link, so following the link must scroll by
  // more than 1000.
  const html = `<a href="#end">To the end</a><p style="height: 3000px"></p><h1 id="end">The end</h1>`;
  const page = await openAnswers(previewOf("html", html));
  const messages = page.getByRole("region", { name: "Chat", exact: true });
  const content = messages.frameLocator("iframe").frameLocator("iframe");
  const link = content.getByRole("link");
  const root = content.locator("html");
  for (let click = 0; click < 2; click++) {
    await link.click();
    await expect.poll(() => root.evaluate(({ scrollTop }) => scrollTop)).toBeGreaterThan(1000);
    // Going back to the top makes the second round prove something: the address already ends in
    // #end then, and the link must scroll all the same.
    await root.evaluate((element) => element.scrollTo(0, 0));
  }

  await page.getByRole("button", { name: "Expand" }).click();
  await messages.hover({ position: { x: 5, y: 300 } });
  // Expanded, the page is scrolled by the conversation around it. The wheel is turned until the
  // top of the link is back in view, as its coordinates are needed next.
  await expect
    .poll(async () => {
      await page.mouse.wheel(0, -2000);
      return (await link.boundingBox())!.y;
    })
    .toBeGreaterThan(0);
  const { x, y } = (await link.boundingBox())!;
  await page.mouse.move(x + 5, y + 5);
  await link.click();
  // The heading starts about 3000 below the link, so a position under 800 means that the
  // conversation has scrolled to it.
  await expect.poll(async () => (await content.getByRole("heading").boundingBox())!.y).toBeLessThan(800);
});

test("a file that is dropped into a conversation goes there, and not to a site in it", async () => {
  // Preventing the default of dragover is how a page says that it takes a drop. This site would
  // therefore get the file if the drag reached it.
  const site = await startOutside((_request, response) =>
    response.end(`<script>ondragover = (event) => event.preventDefault(); ondrop = ondragover;</script>`),
  );
  const page = await openAnswers(previewOf("iframe", site));
  await clickOnceSeen(page.getByRole("button", { name: /^Load content from/ }));
  const frame = page.locator("iframe");
  // The site's script must be there before the drag, or the site couldn't take the file and the
  // test would prove nothing.
  await frame.contentFrame().locator("script").waitFor({ state: "attached" });
  const { x, y } = (await frame.boundingBox())!;
  const tools = await page.context().newCDPSession(page);
  const data = { items: [], files: [path.resolve("host/icons/icon.png")], dragOperationsMask: 1 };
  // The distance is measured from the frame's left edge. For a frame at x 300, the drag first
  // hovers at 280, beside it, is cancelled, and then enters anew at 350, over the site, where the
  // file is dropped.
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
  // Counts the frames that end above the visible part of the list: pages that have started before
  // anybody has scrolled to them.
  const countAhead = () =>
    frames.evaluateAll((all, y) => all.filter((each) => each.getBoundingClientRect().bottom < y).length, top);
  await expect.poll(countAhead).toBeGreaterThan(0);
  // Together with the check before, this sets both bounds: some pages start ahead, but fewer than
  // 10 of the 300 have a frame.
  expect(await frames.count()).toBeLessThan(10);

  // The list counts from its newest end: 0 is the bottom, and older answers lie at negative
  // values.
  const moveTo = (place: number) => messages.evaluate((list, y) => (list.scrollTop = y), place);
  await moveTo(-20_000);
  await expect.poll(() => frames.count()).toBeGreaterThan(4);
  // A frame that had been taken away would come back with an empty field. The typed name shows
  // that the page in use was kept while the list was far from it.
  await moveTo(0);
  expect(await field.inputValue()).toBe("Ida");
});

test("when pages have left the browser no time, the next ones wait for a click", async () => {
  const page = await openAnswers(...Array(20).fill(previewOf("html", "<p>A page")));
  const messages = page.getByRole("region", { name: "Chat", exact: true });
  await messages.frameLocator("iframe").last().frameLocator("iframe").getByText("A page").waitFor();
  // A browser that is really held up wouldn't answer the test either.
  await page.evaluate(() => (navigator.permissions.query = () => new Promise(() => {})));
  // The permission query now never settles, which passes for a browser that is held up. The
  // running pages are stopped with a notice.
  await messages.getByText("so it was stopped").first().waitFor();
  // Scrolling to older answers would otherwise start their pages ahead. Now they offer a button
  // instead, and not a single frame is left in the list.
  await messages.evaluate((list) => (list.scrollTop = -5000));
  await messages.getByRole("button", { name: "Run this content" }).first().waitFor();
  expect(await messages.locator("iframe").count()).toBe(0);
});

test("a site that asks for a password doesn't hold the window", async () => {
  const { page } = await openApp({ cloud: await startTestCloud() });
  // With this header, a 401 makes a browser ask for a name and a password.
  const headers = { "www-authenticate": 'Basic realm="Sign in again"' };
  const outside = await startOutside((_request, response) => response.writeHead(401, headers).end());
  // The promise resolves with the frame's load event, so the check below comes after the site has
  // answered.
  await page.evaluate((address) => {
    const frame = Object.assign(document.createElement("iframe"), { src: address });
    document.body.append(frame);
    return new Promise((resolve) => (frame.onload = resolve));
  }, outside);
  // A trial goes through the checks of a click without pressing: the button must be visible,
  // steady and not covered.
  await page.getByRole("button", { name: "Login / Register" }).click({ trial: true });
});
