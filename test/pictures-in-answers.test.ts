/*
 * Checks how pictures and other media of answers are fetched and shown: without cookies, within
 * bounds of size and time, from hosts that the page may not read, and as a group that opens large.
 * Each test opens an app of its own. Where a host beyond the cloud is needed, `startOutside` plays
 * it, and the picture is loaded either directly by `showPicture` or through a message that names
 * its address.
 */
import { readFileSync } from "node:fs";
import { pipeline, Readable } from "node:stream";
import { gzipSync } from "node:zlib";
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { clickOnceSeen } from "./click-once-seen";
import { openApp, startTestCloud } from "./open-app";
import { openChat } from "./open-chat";
import { say } from "./say";
import { startOutside } from "./start-outside";

/** Answers the event in which that ends. */
function showPicture(page: Page, address: string): Promise<string> {
  // A failed picture is a result here, "error", and not an exception, so that tests can compare
  // it. A picture that neither loads nor fails keeps the test waiting.
  return page.evaluate(
    (src) =>
      new Promise<string>((resolve) => {
        const tell = ({ type }: Event) => resolve(type);
        // The handlers are set after `src` and still miss nothing, as the events of an image come
        // in a later task.
        Object.assign(new Image(), { src, onload: tell, onerror: tell });
      }),
    address,
  );
}

/** A moving picture of one point, whose note goes on and on. */
function* endlessPicture(): Iterable<Buffer> {
  yield Buffer.from("474946383961010001008000000000000000002c000000000100010000020244010021fe", "hex");
  // A piece is 256 × 4096 bytes, one mebibyte. The same buffer is yielded each time, so an endless
  // body needs no more memory the longer it runs.
  const piece = Buffer.alloc(256 * 4096, 255);
  while (true) yield piece;
}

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
  // Both environments get the same endpoints, so it makes no difference which of them the app
  // picks.
  const settings = { ...cloud.settings, endpoints: { DEV: endpoints, PROD: endpoints } };
  const { page } = await openApp({ cloud: { ...cloud, settings }, user: "alex" });
  // Holds promises, because the headers come asynchronously while the listener has to return at
  // once. They are awaited together after the last picture.
  const asked: Promise<{ readonly cookie?: string }>[] = [];
  page.on("request", (request) => {
    if (/\/(samples|pictures)\//.test(request.url())) asked.push(request.allHeaders());
  });
  const answer = page.getByRole("region", { name: "Chat", exact: true });
  await say(page, "/script files");
  // `nth` counts from 0, so this waits for a second loaded picture before the next message goes
  // out.
  await answer.locator('[data-status="loaded"]').nth(1).waitFor();
  await say(page, "/script film");
  await answer.getByText("0:12").waitFor();
  await say(page, "/script web-page");
  await answer.frameLocator("iframe[src*=samples]").getByRole("heading").waitFor();

  // Anybody's picture can be sent on to there.
  const location = `${connectorBaseURL}/pictures/detour-64x64.png`;
  // The request starts at a foreign host and is led on to the cloud. The redirected request passes
  // the listener as well, so its cookies are looked at too.
  const outside = await startOutside((_request, response) => response.writeHead(302, { location }).end());
  await showPicture(page, `${outside}/picture.png`);
  const cookies = await Promise.all(asked.map(async (headers) => (await headers).cookie));
  // Requests without a cookie give undefined and drop out; what is left would be the cookies that
  // went along.
  expect(cookies.filter(Boolean)).toEqual([]);
});

test("a stranger's picture may come compressed, but unfolds to no more than pictures have, and has an end", async () => {
  const { page } = await openApp({ cloud: await startTestCloud() });
  const picture = readFileSync("host/icons/icon.png");
  const compressed = gzipSync(picture);
  // The zeros shrink to very little, so few bytes travel and the size shows only on unfolding.
  // They follow a whole picture, the same one that loads under the two names before.
  const unfolding = gzipSync(Buffer.concat([picture, Buffer.alloc(60_000_000)]));
  const outside = await startOutside(({ url }, response) => {
    // "/plain" and "/endless" aren't in this table, so `packed` is undefined for them and no
    // encoding is announced.
    const packed = { "/compressed": compressed, "/unfolding": unfolding }[url!];
    response.writeHead(200, { "content-type": "image/png", ...(packed && { "content-encoding": "gzip" }) });
    // The empty callback takes the error that comes when the reader breaks off. `pipeline` then
    // destroys the source, which ends the loop of the generator.
    if (url === "/endless") pipeline(Readable.from(endlessPicture()), response, () => {});
    else response.end(packed ?? picture);
  });
  const shown = [];
  for (const name of ["plain", "compressed", "unfolding", "endless"]) {
    shown.push(await showPicture(page, `${outside}/${name}`));
  }
  expect(shown).toEqual(["load", "load", "error", "error"]);
});

test("a badge is shown, though its host lets no page read it", async () => {
  const { page, answer } = await openChat();
  const badge = `<svg xmlns="http://www.w3.org/2000/svg" width="90" height="20"/>`;
  const outside = await startOutside(({ url }, response) => {
    // The first address only leads on to a second one on the same host, and neither answer carries
    // a header that would let a page read it.
    if (url === "/latest") response.writeHead(302, { location: "/badge" }).end();
    else response.writeHead(200, { "content-type": "image/svg+xml" }).end(badge);
  });
  await say(page, `Built: ![passing](${outside}/latest)`);
  await clickOnceSeen(answer.getByRole("button", { name: /^Show the picture from/ }));
  const image = answer.getByAltText("passing");
  // The natural width is 0 until the picture has loaded; 90 is the width that the drawing states
  // for itself.
  await expect.poll(() => image.evaluate(({ naturalWidth }: HTMLImageElement) => naturalWidth)).toBe(90);
});

test("pictures that were made one after another stand together, and all can be seen large", async () => {
  const { cloud, page, answer } = await openChat();
  await cloud.fault("answer", { path: "/pictures/*", status: 503 });
  await say(page, "/script picture-after-picture");
  // Four of the five pictures have a place in the answer. The fourth place bears the "+1" for the
  // fifth picture, which is why a click on it opens "4 / 5".
  const more = answer.getByRole("button", { name: "+1" });
  expect((await more.boundingBox())!.width).toBeGreaterThan(100);
  await more.click();
  await page.getByText("4 / 5").waitFor();
  await page.keyboard.press("ArrowRight");
  await page.getByText("5 / 5").waitFor();

  // The key that closes them isn't for the words beside a button.
  await page.getByRole("button", { name: "Zoom in" }).focus();
  // The tooltip has to be open before Escape is pressed, or the test wouldn't show that the key
  // closes the dialog even then.
  await page.locator("[data-slot=tooltip-content]").waitFor();
  await page.keyboard.press("Escape");
  await page.getByRole("dialog").waitFor({ state: "detached" });

  // The one that has failed for a moment comes by itself.
  await expect.poll(() => answer.locator('[data-slot-kind] [data-status="loaded"]').count()).toBe(4);
});
