/*
 * Runs startHost against a fake shell and checks what the pages, the user and the system would
 * notice. The tests share one shell and one temporary folder, both made anew for each test. A test
 * starts the host, often emits an application or window event or sends a channel request, and then
 * reads what the shell has recorded, such as messages, windows, desktop calls and menus. Where
 * platform or packaging matters, it is set on the shell before the start.
 */
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import path from "node:path";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { DeploymentSettings } from "#/contracts/deployment";
import { FakeShell } from "./shell/fake";
import type { MenuItem } from "./shell/shell";
import { startHost } from "./start-host";

let folder: string;
let shell: FakeShell;
// The user data lies inside the application data folder, so that the cookie test can put an older
// application's folder beside it.
beforeEach(() => {
  folder = mkdtempSync(path.join(tmpdir(), "host-"));
  shell = new FakeShell({ appDataPath: folder, userDataPath: path.join(folder, "zavik-ai") });
});
// The folder goes last, once the host has been told to quit. Without the force option rmSync
// throws if the folder is gone already.
afterEach(() => {
  shell.app.quit();
  shell.dispose();
  rmSync(folder, { recursive: true });
});

/**
 * The settings hold just the addresses whose responses are watched; the rest is undefined. The
 * answer is the shell's first window, so after a second start in the same test it is still the
 * older one.
 */
async function start(isDevelopment = false) {
  const settings = { watchedAddresses: ["https://*.maker.test/*"] } as unknown as DeploymentSettings;
  await startHost(shell, { bridgeScript: "bridge.js", settings, isDevelopment });
  return shell.windows()[0]!;
}

test("a second start hands its link over and ends; the first comes forward and tells its page", async () => {
  const window = await start();
  // Without the lock startHost returns before it looks into the settings, so an empty object is
  // enough here.
  const second = new FakeShell({ isFirst: false });
  await startHost(second, { bridgeScript: "", settings: {} as DeploymentSettings, isDevelopment: false });
  expect([second.app.hasQuit, second.windows()]).toEqual([true, []]);
  second.dispose();

  // Another host, the scheme of a development start, and no host at all: none of them may reach
  // the page as a sign-in.
  const ignored = ["zavik-ai://other?authID=1", "zavik-ai-local://signin?authID=2", "zavik-ai://"];
  const links = [...ignored, "zavik-ai://signin?authID=3", "zavik-ai://signin"];
  for (const link of links) shell.app.emit("second-instance", ["zavik-ai", link]);
  shell.app.emit("open-url", "zavik-ai://signin/?authID=4");
  // Five second starts and one open-url make six. The ignored links count too, because openLink
  // brings the window forward even when it finds no link to pass on.
  expect(window.broughtForward).toBe(6);
  expect(shell.channel.sent.map(({ values }) => values)).toEqual(
    ["3", undefined, "4"].map((authID) => [
      "deva-diduded/signin-service",
      { event: "requestSignin", data: { authID, isOurs: false } },
    ]),
  );
});

test("only a link of the last sign-in that the pages have begun is theirs, until somebody signs out", async () => {
  const { id: windowId } = await start();
  const serviceName = "deva-diduded/signin-service";
  const ask = (method: string) =>
    shell.channel.request(
      "zavik-connection",
      { kind: "method", serviceName, method, args: [] },
      { windowId },
    );
  const begin = async () => ((await ask("beginSignin")) as { result: { nonce: string } }).result.nonce;
  // Opens a sign-in link with this nonce and reads the verdict from the newest message to the
  // page, so the message must have been sent by the time emit returns.
  const isOurs = (nonce: string) => {
    shell.app.emit("open-url", `zavik-ai://signin?authID=1&desktop_login_nonce=${nonce}`);
    const { data } = shell.channel.sent.at(-1)!.values[1] as { data: { isOurs: boolean } };
    return data.isOurs;
  };
  // The awaits in the array run one after the other, so the second nonce is surely the later one.
  // It replaces the former, and an empty nonce matches nothing.
  const [former, last] = [await begin(), await begin()];
  expect(["", former, last].map(isOurs)).toEqual([false, false, true]);
  await ask("clearSessionCookies");
  expect(isOurs(last)).toBe(false);
});

test("the host answers the main frame of its own page in its own window, and nobody else", async () => {
  const { id: windowId } = await start();
  const serviceName = "deva-diduded/signin-service";
  const request = { kind: "method", serviceName, method: "isUserSignedIn", args: [] };
  // The sender is spread last, so that a stranger can replace the window's id.
  const ask = (sender: object) => shell.channel.request("zavik-connection", request, { windowId, ...sender });
  // A token cookie with an empty value doesn't count as signed in.
  shell.session.stored = [{ name: "zavik-token", value: "", domain: "", path: "/" }];
  expect(await ask({})).toEqual({ result: false });
  shell.session.stored = [{ name: "zavik-token", value: "x", domain: "", path: "/" }];
  expect(await ask({})).toEqual({ result: true });
  // Each stranger differs from the rightful sender in one respect, so each of the three conditions
  // is tested alone.
  for (const stranger of [{ isMainFrame: false }, { origin: "null" }, { windowId: windowId + 1 }]) {
    await expect(ask(stranger)).rejects.toThrow("its own page only");
  }
});

test("the window shows nothing but the application's page, and only that page gets permissions", async () => {
  const window = await start();
  expect(window).toMatchObject({ url: "app://zavik-ai/", options: { webSecurity: true } });
  // The second column answers a page that opens a new window, the third one that navigates in
  // place. The host that merely begins with the application's own shows that a comparison by
  // prefix wouldn't do.
  const decisions = [
    ["https://a.test/x", "deny", "deny"],
    ["mailto:tea@a.test", "deny", "deny"],
    ["mailto:tea@a.test?attach=/etc/passwd", "deny", "deny"],
    ["file:///etc/passwd", "deny", "deny"],
    ["app://zavik-ai.evil.test/", "deny", "deny"],
    ["app://zavik-ai/chat", "deny", "allow"],
    ["blob:app://zavik-ai/1", "allow", "deny"],
    ["about:blank", "allow", "deny"],
  ] as const;
  for (const [url, opens, navigates] of decisions) {
    expect([url, window.newWindow(url), window.navigation(url)]).toEqual([url, opens, navigates]);
  }
  // Each address appears twice because both refused attempts hand it to the system. The mail link
  // with an attachment, the file and the foreign app address are refused without being handed on.
  const outside = ["https://a.test/x", "https://a.test/x", "mailto:tea@a.test", "mailto:tea@a.test"];
  expect(shell.desktop.calls).toEqual(outside.map((url) => ["openExternal", url]));

  const { grants } = shell.session;
  // The permission "media" isn't in the host's set, so it is refused even to the application's own
  // page.
  expect(
    ["microphone", "clipboard-sanitized-write", "fullscreen", "media"].map((permission) =>
      grants({ permission, origin: shell.pageOrigin }),
    ),
  ).toEqual([true, true, true, false]);
  expect(grants({ permission: "microphone", origin: "https://a.test" })).toBe(false);
  expect(shell.session.headerRule?.addresses).toEqual(["https://*.maker.test/*"]);
});

test("a window begins in the theme that the user has chosen for the pages", async () => {
  const { id: windowId, options } = await start();
  const light = options.backgroundColor;
  const serviceName = "deva-diduded/host-service";
  const request = { kind: "method", serviceName, method: "setWindowsTheme", args: ["dark"] };
  await shell.channel.request("zavik-connection", request, { windowId });
  // Every start makes its own WindowTheme, so the second window can be dark only if the choice
  // outlasts the object that received it.
  await start();
  const { backgroundColor, overlay } = shell.windows()[1]!.options;
  expect([light, backgroundColor, overlay?.color]).toEqual(["#ffffff", "#111213", "#111213"]);
});

test.each(["crashed", "unresponsive"] as const)(
  "a page that is %s is loaded again if the user wants it",
  async (failure) => {
    const window = await start();
    // The second round stands for a dialog that is closed without an answer: the user is asked
    // twice, but the page is loaded again once.
    for (const answer of ["yes", undefined]) {
      shell.desktop.dialogAnswers.push(answer);
      window.emit(failure);
      // The question is asked asynchronously; an empty list means that the answer has been taken.
      await vi.waitFor(() => expect(shell.desktop.dialogAnswers).toEqual([]));
    }
    expect([shell.desktop.calls.length, window.reloads]).toEqual([2, 1]);
  },
);

test.each([true, false])("with packaged %s nobody or everybody gets developer tools", async (packaged) => {
  shell.app.packaged = packaged;
  await start();
  // Items without a role yield false, which matches neither of the names looked for.
  const roles = shell.app.menus.flatMap(({ items }) => items.map((item) => "role" in item && item.role));
  expect(roles).toContain("paste");
  expect(roles.includes("toggleDevTools")).toBe(!packaged);
});

test("on Windows a closed window waits in the tray until the application quits", async () => {
  const window = await start();
  window.close();
  expect(window.state).toBe("hidden");
  const tray = shell.desktop.tray!;
  tray.click();
  expect(window.state).toBe("shown");

  // The tray and the menu over an editable element follow the page's language.
  const labelsOf = (items: readonly MenuItem[]) => items.map((item) => ("label" in item ? item.label : "-"));
  expect([tray.toolTip, ...labelsOf(tray.items)]).toEqual(["ZAVIK AI", "Open ZAVIK AI", "Exit"]);
  await shell.channel.request("set-locale", "zh-CN", { windowId: window.id });
  expect([tray.toolTip, ...labelsOf(tray.items)]).toEqual(["Zavik AI", "打开Zavik AI", "退出"]);
  // With nothing to edit and nothing possible, no menu may open at all.
  window.emit("context-menu", { editable: false, possible: new Set() });
  expect(window.menu).toBeUndefined();
  window.emit("context-menu", { editable: true, possible: new Set(["paste"] as const) });
  expect(labelsOf(window.menu!)).toEqual(["撤销", "重做", "-", "剪切", "复制", "粘贴", "删除", "-", "全选"]);
  // All the editing items are listed, but just those named in the possible set can be chosen.
  expect(window.menu!.filter((item) => "enabled" in item && item.enabled)).toMatchObject([{ role: "paste" }]);

  const exit = tray.items[1] as { click(): void };
  exit.click();
  expect([shell.app.hasQuit, shell.desktop.tray]).toEqual([true, undefined]);
  // Closing merely hides the window until the application quits; from then on it really closes.
  window.close();
  expect(window.state).toBe("closed");
});

test.each([
  ["linux", true],
  ["darwin", false],
] as const)("on %s closing the last window ends the application: %s", async (platform, ends) => {
  shell.app.platform = platform;
  // The dock may be clicked while the application starts, too.
  shell.app.whenReady = async () => shell.app.emit("activate");
  await start();
  expect(shell.desktop.tray).toBeUndefined();
  // The early activate finds no window and asks for one, and then the start opens its own. Both
  // must end in the same window.
  expect(shell.windows().length).toBe(1);
  shell.windows()[0]!.close();
  expect(shell.app.hasQuit).toBe(ends);

  shell.app.emit("activate");
  // On macOS the application lives on without windows, so the dock or a link opens a new one.
  // After the quit on Linux neither may do so. Opening takes a while, hence the poll.
  await expect.poll(() => shell.windows().length).toBe(ends ? 0 : 1);
  shell.windows()[0]?.close();
  shell.app.emit("open-url", "zavik-ai://");
  await expect.poll(() => shell.windows().length).toBe(ends ? 0 : 1);
});

test("the older application's cookies are taken over once, and only where there are none", async () => {
  const legacy = path.join(folder, "Murvo Cat/Network");
  const own = path.join(folder, "zavik-ai/Network");
  mkdirSync(legacy, { recursive: true });
  writeFileSync(path.join(legacy, "Cookies"), "old");
  writeFileSync(path.join(legacy, "Other"), "old");
  await start();
  // Just the cookie file is taken over; the other file stays behind.
  expect(readdirSync(own)).toEqual(["Cookies"]);
  writeFileSync(path.join(own, "Cookies"), "new");
  // An older journal must not land beside the newer cookie file, so the second start has to leave
  // the whole folder alone.
  writeFileSync(path.join(legacy, "Cookies-journal"), "old");
  await start();
  expect(readdirSync(own)).toEqual(["Cookies"]);
  expect(readFileSync(path.join(own, "Cookies"), "utf8")).toBe("new");
});
