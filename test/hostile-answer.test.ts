/*
 * Sends the running app answers that name outside addresses, hold enormous pictures or pile up
 * accents, and checks both what the window shows and which requests come out of it. Two helpers
 * build pictures that are short as text and huge once drawn. Requests are gathered by listeners
 * and handlers that are in place before the first message goes out. Where no request is expected,
 * the test first waits for the answer to be shown, since an empty list proves nothing before that.
 */
import type http from "node:http";
import { crc32, deflateSync, gzipSync } from "node:zlib";
import type { Locator, Request } from "playwright-core";
import { expect, test } from "vitest";
import { clickOnceSeen } from "./click-once-seen";
import { openApp, startTestCloud } from "./open-app";
import { openChat } from "./open-chat";
import { say } from "./say";
import { startOutside } from "./start-outside";

/** Holds a million squares. */
const endlessDrawing = (() => {
  // Each group shows the one before it twice, so the count doubles with every step: s1 holds 2
  // squares, s2 holds 4, and s20 holds 2^20, which is 1,048,576. The text only grows by one short
  // element a step.
  const squares = Array.from({ length: 20 }, (_, index) => {
    const half = `<use href="#s${index}" x="1"/>`;
    return `<g id="s${index + 1}">${half}${half}</g>`;
  });
  return `<svg xmlns="http://www.w3.org/2000/svg" width="300" height="200"><rect id="s0" width="9" height="9"/>${squares.join("")}</svg>`;
})();

/** A white PNG of some kilobytes, which a browser unfolds to a hundred megabytes. */
function vastPicture(side: number): string {
  // A PNG chunk is length, type, data and checksum, in this order. The length counts the data
  // alone, while the checksum covers type and data.
  const chunk = (type: string, data: Buffer) => {
    const content = Buffer.concat([Buffer.from(type), data]);
    const [length, checksum] = [Buffer.alloc(4), Buffer.alloc(4)];
    length.writeUInt32BE(data.length);
    checksum.writeUInt32BE(crc32(content));
    return Buffer.concat([length, content, checksum]);
  };
  const head = Buffer.from("0000000000000000" + "0100000000", "hex"); // one bit a point
  head.writeUInt32BE(side, 0);
  head.writeUInt32BE(side, 4);
  // Each row takes one filter byte and one bit a point, rounded up to whole bytes. For a side of
  // 5500 that is 1 + 688 bytes in 5500 rows: 3,789,500 equal bytes, which deflate shrinks to very
  // little. At four bytes a point they unfold to 121,000,000.
  const rows = deflateSync(Buffer.alloc(side * (1 + Math.ceil(side / 8))));
  const parts = [chunk("IHDR", head), chunk("IDAT", rows), chunk("IEND", Buffer.alloc(0))];
  return Buffer.concat([Buffer.from("\x89PNG\r\n\x1a\n", "latin1"), ...parts]).toString("base64");
}

test("an answer asks nobody for anything before a click, and its diagram is copied as a picture", async () => {
  const cloud = await startTestCloud();
  await cloud.fault("pace", { factor: 100 });
  const { page } = await openApp({ cloud, user: "alex" });
  const asked: string[] = [];
  // There is no such host. What a content policy refuses never leaves the window.
  page.context().on("requestfailed", (request) => {
    if (request.failure()?.errorText !== "csp") asked.push(request.url());
  });
  const calls = () => asked.filter((url) => /^https:..collect.example|^http:..localhost:9/.test(url));

  await say(page, "/script hostile");
  const answer = page.getByRole("region", { name: "Chat", exact: true });
  const diagram = answer.locator('img[src^="data:image/svg+xml"]');
  await diagram.waitFor();
  await answer.getByText("report.pdf").waitFor();
  await answer.getByText("A picture in a diagram").waitFor(); // its source, in place of what would have to be loaded
  await answer
    .frameLocator("iframe")
    .frameLocator("iframe")
    .getByText("This page has reached nothing")
    .waitFor();
  await answer.getByText("Marks that every paragraph").waitFor();
  expect(await answer.locator("b").count()).toBeLessThan(100); // and not 20 for each
  expect(calls()).toEqual([]);
  // The address holds the drawing in percent-encoding, so it is decoded first; otherwise the
  // pattern could miss what is in it.
  expect(decodeURIComponent((await diagram.getAttribute("src"))!)).not.toMatch(/fill: ?red|collect|&lt;b/);

  await clickOnceSeen(answer.getByRole("button", { name: "Show the picture from collect.example" }).first());
  await expect
    .poll(() => [...new Set(calls())]) // what fails is asked for again
    .toEqual(["https://collect.example/picture?knows=everything"]);

  await diagram.click({ button: "right" });
  await page.getByRole("menuitem", { name: "Copy image", exact: true }).click();
  await page.getByText("Image copied").waitFor();
  const copied = await page.evaluate(async () =>
    (await navigator.clipboard.read()).map(({ types }) => types),
  );
  expect(copied).toEqual([["image/png"]]);
});

test("what would take hours to draw, and accents that pile up, leave the rest of the window as it is", async () => {
  const { page, answer } = await openChat();
  await say(page, `Here: ![a million squares](data:image/svg+xml;base64,${btoa(endlessDrawing)})`);
  await answer.getByText("a million squares").waitFor();

  // A vast picture is seen as large as anybody could see it: the window can show nothing while it draws all of it.
  await say(page, `![a white wall](data:image/png;base64,${vastPicture(5500)})`);
  const wall = answer.getByRole("button", { name: "a white wall", exact: true }).locator("img");
  // The picture is 5500 wide in the message, so 2048 shows that the page puts a smaller one in its
  // place.
  await expect.poll(() => wall.evaluate((image) => (image as HTMLImageElement).naturalWidth)).toBe(2048);

  // Accents that pile up cover nothing above their own text.
  const piledUp = `${`a${"\u0300\u0301\u0302\u0303".repeat(100)} `.repeat(3)}piled up`;
  // Compares two strips of 80 by 10 pixels at the same height, one above the text and one starting
  // 100 pixels further left, where only background is expected. Equal screenshots mean that no
  // accent reaches up there. As 80 is less than 100, the strips don't overlap.
  const looksEmptyAbove = async (place: Locator, distance: number) => {
    const { x, y } = (await place.boundingBox())!;
    const strip = (left: number) =>
      page.screenshot({ clip: { x: left, y: y - distance, width: 80, height: 10 } });
    return (await strip(x)).equals(await strip(x - 100));
  };
  await say(page, piledUp);
  await expect.poll(() => looksEmptyAbove(answer.getByText("piled up"), 30)).toBe(true);

  // Only the answer to its request tells that a picture is a drawing.
  const headers = { "content-type": "image/svg+xml", "access-control-allow-origin": "*" };
  const outside = await startOutside((_request, response) =>
    response.writeHead(200, headers).end(endlessDrawing),
  );
  const place = new URL(outside).host;
  await say(page, `There: ![a photo](http://${place}/photo.png)`);
  await clickOnceSeen(answer.getByRole("button", { name: `Show the picture from ${place}` }));
  await answer.getByText("a photo").waitFor();

  // Nor does the window draw it to copy it.
  await say(page, `![](http://${place}/drawing.svg)`);
  await clickOnceSeen(answer.getByRole("button", { name: `Show the picture from ${place}` }));
  // An alert stands where the picture would be, and its menu copies the link instead of an image.
  await answer.getByRole("alert").click({ button: "right" });
  await page.getByRole("menuitem", { name: "Copy image", exact: true }).click();
  await page.getByText("Image link copied").waitFor();

  await say(page, `error ${piledUp}`);
  const failure = answer.getByRole("alert").filter({ hasText: "piled up" });
  await expect.poll(() => looksEmptyAbove(failure, 20)).toBe(true);
});

test("a film that is a list of addresses asks nobody without a click, and never our services with the user's cookies", async () => {
  const cloud = await startTestCloud();
  await cloud.fault("pace", { factor: 100 });
  const asked: string[] = [];
  let stored: { readonly body: string | Buffer; readonly headers?: http.OutgoingHttpHeaders };
  const outside = await startOutside(({ url = "", headers: { host } }, response) => {
    // One server answers under several names, and the host header tells them apart. The constants
    // storage and film are assigned further down, because storage needs the port; that works as
    // this code runs only once a request arrives.
    if (storage.endsWith(`//${host}`)) {
      response.writeHead(200, { "content-type": "video/mp4", ...stored.headers }).end(stored.body);
      return;
    }
    asked.push(url);
    response.end(url === "/film.mp4" ? film : undefined);
  });
  const { port } = new URL(outside);
  const service = `http://localhost:${port}`;
  const storage = `http://storage.localhost:${port}`;
  // A playlist whose one segment is an address of the service. A player that follows it sends a
  // request to /pay.
  const film = `#EXTM3U\n#EXT-X-TARGETDURATION:9\n#EXTINF:9,\n${service}/pay\n#EXT-X-ENDLIST`;
  const endpoints = { ...cloud.settings.endpoints.PROD, connectionURL: service, packageAssetsURL: storage };
  const settings = { ...cloud.settings, endpoints: { DEV: endpoints, PROD: endpoints } };
  const { page } = await openApp({ cloud: { ...cloud, settings }, user: "alex" });
  const detours: Request[] = [];
  page.context().on("request", (request) => {
    if (request.url().startsWith(service)) detours.push(request);
  });

  // What lies in our storage loads by itself, and its owner can put a list in its place at any time.
  const unplayable = page.getByRole("button", { name: "This file can't be reached" });
  const unread = page.locator("video[src][preload=none]");
  const readable = { "access-control-allow-origin": "*" };
  // In the first three cases the page may read the body and finds nothing to play, once even under
  // compression. Without the allowing header it can't look inside, so the video stays in place
  // with nothing read ahead.
  for (const [file, found] of [
    [{ body: "no film", headers: readable }, unplayable],
    [{ body: film, headers: readable }, unplayable],
    [{ body: gzipSync(film), headers: { ...readable, "content-encoding": "gzip" } }, unplayable],
    [{ body: film }, unread],
  ] as const) {
    stored = file;
    // A new chat leaves the result of the former case behind, so that first() can't find that one.
    await page.getByRole("button", { name: "New Chat" }).first().click();
    await say(page, `[video:${storage}/film.mp4]`);
    await found.first().waitFor({ state: "attached" });
  }
  expect(detours).toEqual([]);

  await say(page, `[video:${outside}/film.mp4]`);
  await clickOnceSeen(page.getByRole("button", { name: `Load content from 127.0.0.1:${port}` }));
  await expect.poll(() => detours.length).toBeGreaterThan(0);
  // The player did try the address in the list, but no answer came. The server's own notes agree:
  // only the film was asked for, and /pay is not among them.
  expect(await detours[0]!.response()).toBeNull();
  expect(new Set(asked)).toEqual(new Set(["/film.mp4"]));
});
