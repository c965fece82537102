import { expect, test } from "vitest";
import { openApp, openLink, startTestCloud } from "./open-app";

test("a second start hands its sign-in link to the page of the first, and ends", async () => {
  const cloud = await startTestCloud();
  const { page, shell, userData } = await openApp({ cloud });
  await page.evaluate(`
    globalThis.heard = [];
    globalThis["zavik-connection-desktop-bridge"].on((event, ...frame) => heard.push(frame));
  `);
  await openLink({ cloud, userData, link: "zavik-ai://signin?authID=from-a-stranger" });
  const frame = { event: "requestSignin", data: { authID: "from-a-stranger", isOurs: false } };
  await expect.poll(() => page.evaluate("heard")).toEqual([["deva-diduded/signin-service", frame]]);
  expect(shell.desktop.calls).toContainEqual(["bringForward", shell.windows()[0]!.id]);
});

test("a page has no way to the system but the host, and a frame in it has none", async () => {
  const cloud = await startTestCloud();
  const { page } = await openApp({ cloud });
  const found = await page.evaluate(async (foreign) => {
    const frame = document.createElement("iframe");
    document.body.append(frame);
    const globals = ["require", "process", "desktopShell", "zavik-connection-desktop-bridge"];
    return {
      inPage: globals.filter((name) => name in globalThis),
      inFrame: globals.filter((name) => name in frame.contentWindow!),
      // Answers no page, so reading it takes a window without web security.
      foreign: await fetch(foreign).then(
        () => "read",
        () => "refused",
      ),
    };
  }, cloud.controlURL);
  expect(found).toEqual({
    inPage: ["desktopShell", "zavik-connection-desktop-bridge"],
    inFrame: [],
    foreign: "refused",
  });
});

test("the maker hears of a start and of its end", async () => {
  const cloud = await startTestCloud();
  const { quit } = await openApp({ cloud });
  await quit();
  const reported = async () => {
    const events = await (await fetch(cloud.settings.telemetry!.url)).json();
    return (events as { event: string }[]).map(({ event }) => event);
  };
  await expect.poll(reported).toEqual(["app_launched", "app_quit"]);
});
