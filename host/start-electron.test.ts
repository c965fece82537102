/*
 * Starts the host over the strict module as Windows or macOS would have it, and judges it by the
 * calls it made, the windows it left and the answers of the handlers it registered. The helper
 * start has to replace "electron" and the process's properties before it imports the shell, and
 * afterEach undoes both, so that each test loads the program afresh. Handlers are fetched from the
 * noted calls and called directly, as Electron would. The tests of the bridge scripts load them
 * over a much smaller module instead.
 */
import { copyFileSync, mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import path from "node:path";
import vm from "node:vm";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { type Disposable, DisposableBag } from "#/base/lifetime";
import { sleep } from "#/base/sleep";
import { ipcChannel } from "#/channel/ipc-protocol";
import type { DeploymentSettings } from "#/contracts/deployment";
import { signinServiceId } from "#/contracts/host/signin";
import { createStrictElectron } from "./shell/strict-electron";

/**
 * The cast allows for just the fields given here. The test of certificates needs api.maker.test to
 * be covered by them and stranger.test not to be.
 */
const settings = {
  watchedAddresses: ["https://*.maker.test/*"],
  endpoints: { PROD: { apiURL: "https://api.maker.test" } },
} as unknown as DeploymentSettings;
/**
 * Read while the file loads, before a test pretends to be on another system, so that afterEach can
 * put it back.
 */
const { platform } = process;
let folder: string;
let bag: DisposableBag;

beforeEach(() => {
  bag = new DisposableBag();
  folder = mkdtempSync(path.join(tmpdir(), "electron-"));
  // The strict module refuses icons that don't exist, so the folder that serves as resourcesPath
  // needs copies. The source path is relative and depends on the working directory.
  for (const name of readdirSync("host/icons")) copyFileSync(`host/icons/${name}`, path.join(folder, name));
});
afterEach(() => {
  bag.dispose();
  vi.doUnmock("electron");
  // Without it the next import would return modules that are still bound to this test's Electron
  // and system.
  vi.resetModules();
  Object.defineProperty(process, "platform", { value: platform });
  // Plain Node has neither property, so deleting them restores the process.
  for (const name of ["resourcesPath", "getSystemVersion"]) Reflect.deleteProperty(process, name);
  rmSync(folder, { recursive: true });
});

/** Starts the program over Electron as it is on this system. */
async function start(system: "win32" | "darwin") {
  const { module, calls } = createStrictElectron(system, path.join(folder, "profile"));
  // Unlike vi.mock, doMock isn't hoisted and affects only later imports. That is why the shell and
  // the host are imported below, inside the function.
  vi.doMock("electron", () => module);
  Object.defineProperty(process, "platform", { value: system });
  Object.assign(process, { resourcesPath: folder, getSystemVersion: () => "14.5" });
  const { createElectronShell } = await import("./shell/electron");
  const { startHost } = await import("./start-host");
  const documentScript = path.join(folder, "documents.cjs");
  const shell = createElectronShell({ pages: { name: "zavik-ai", folder, settings }, documentScript });
  bag.add(shell.app as unknown as Disposable);
  const bridgeScript = path.join(folder, "bridge.cjs");
  await startHost(shell, { bridgeScript, settings, isDevelopment: false });
  // Drops the name and keeps the arguments: one call without arguments gives [[]], no call gives
  // []. It filters anew each time, so it includes calls made after the start.
  const callsOf = (name: string) => calls.filter(([own]) => own === name).map(([, ...values]) => values);
  return { ...module, callsOf };
}

test.each(["win32", "darwin"] as const)(
  "the program starts over Electron on %s, and quits",
  async (system) => {
    const { app, BrowserWindow, callsOf } = await start(system);
    const isWindows = system === "win32";
    const [window] = BrowserWindow.getAllWindows();
    const isolated = {
      contextIsolation: true,
      sandbox: true,
      nodeIntegration: false,
      nodeIntegrationInSubFrames: true,
      spellcheck: false,
      autoplayPolicy: "document-user-activation-required",
    };
    expect(window!.url).toBe("app://zavik-ai/");
    expect(window!.options["webPreferences"]).toEqual({
      ...isolated,
      preload: path.join(folder, "bridge.cjs"),
      webSecurity: true,
      allowRunningInsecureContent: false,
    });
    expect(callsOf("setSpellCheckerEnabled")).toEqual([[false]]);
    expect(callsOf("setAppUserModelId")).toEqual(isWindows ? [["ai.zavik.desktop"]] : []);

    // A page that shows a preview in a window of its own.
    const preview = window!.webContents.open("blob:app://zavik-ai/1")!;
    // The comparison is exact, so it also shows that the preview gets no preload script, unlike
    // the main window.
    expect([preview.hasMenuBar, preview.options]).toEqual([false, { webPreferences: isolated }]);
    const navigation = { url: "file:///etc/passwd", preventDefault: vi.fn() };
    preview.webContents.emit("will-navigate", navigation);
    expect(navigation.preventDefault).toHaveBeenCalled();
    expect(preview.webContents.open("file:///etc/passwd")).toBeUndefined();
    preview.close();

    window!.close();
    // On Windows the program objects to the close and the window stays in the list; on macOS it is
    // gone.
    expect(BrowserWindow.getAllWindows()).toHaveLength(isWindows ? 1 : 0);
    const ended = vi.fn();
    app.on("quit", ended);
    app.quit();
    // The program may hold "will-quit" for work that takes a while, so the end isn't expected
    // within the call of quit.
    await vi.waitFor(() => expect(ended).toHaveBeenCalled());
    expect(callsOf("tray.destroy")).toHaveLength(isWindows ? 1 : 0);
  },
);

test("a page that still uploads keeps the program and its services, unless the user wants to leave", async () => {
  const { app, BrowserWindow, dialog, callsOf } = await start("win32");
  const [window] = BrowserWindow.getAllWindows();
  const ended = vi.fn();
  app.on("quit", ended);
  window!.webContents.hasUnfinishedWork = true;
  app.quit();
  // The module's message box answers 1, which keeps the page: one question was asked and one
  // window is left.
  expect([callsOf("showMessageBoxSync").length, BrowserWindow.getAllWindows().length]).toEqual([1, 1]);
  expect([ended.mock.calls.length, callsOf("tray.destroy")]).toEqual([0, []]);
  // Its services answer as before, and a closed window waits in the tray again.
  expect(callsOf("ipcMain.removeHandler")).toEqual([]);
  window!.close();
  // The window was hidden and no second question came, since the program's own objection to
  // "close" ends it before the page is asked.
  expect([callsOf("hide").length, callsOf("showMessageBoxSync").length]).toEqual([1, 1]);

  // Button 0 is the one that leaves. The spread in start copies only the outer object, so the
  // program sees this change to dialog.
  dialog.showMessageBoxSync = () => 0;
  app.quit();
  await vi.waitFor(() => expect(ended).toHaveBeenCalledOnce());
  expect(callsOf("tray.destroy")).toHaveLength(1);
});

test("a page that hangs can be loaded again, and isn't when only a document within it hangs", async () => {
  const { app, BrowserWindow, callsOf } = await start("win32");
  const [window] = BrowserWindow.getAllWindows();
  const questions = () => callsOf("showMessageBox").length;
  window!.webContents.hangs = true;
  window!.emit("unresponsive");
  // The page never answers, so the question comes only after the program has waited for a while;
  // hence the generous limit.
  await expect.poll(questions, { timeout: 10_000 }).toBe(1);
  window!.webContents.hangs = false;
  window!.emit("unresponsive");
  // Lets the page's answer, which is already settled, reach the program before the count is read
  // again.
  await sleep(0);
  expect(questions()).toBe(1);
  app.quit();
});

test("only the program's own page reaches services on this machine and in its network, and records", async () => {
  const { app, callsOf } = await start("darwin");
  const [[grants]] = callsOf("setPermissionCheckHandler") as [[(...values: unknown[]) => boolean]];
  const granted = [
    "loopback-network",
    "local-network",
    "local-network-access",
    "geolocation",
    "media",
  ].filter((permission) => grants(null, permission, "app://zavik-ai/", {}));
  // Without details, "media" is refused along with "geolocation"; it takes the media type "audio"
  // to have it granted.
  expect(granted).toEqual(["loopback-network", "local-network", "local-network-access"]);
  expect(grants(null, "media", "app://zavik-ai/", { mediaType: "audio" })).toBe(true);
  expect(grants(null, "local-network", "https://a.test/", {})).toBe(false);
  app.quit();
});

test("a frame asks in vain for what the page around it may have, though its address is one of ours", async () => {
  const { app, callsOf } = await start("win32");
  const [[decide]] = callsOf("setPermissionRequestHandler") as [[(...values: unknown[]) => void]];
  const ask = (permission: string, isMainFrame: boolean, mediaTypes?: readonly string[]) => {
    const answer = vi.fn();
    decide(null, permission, answer, { isMainFrame, requestingUrl: "app://zavik-ai/frames/a", mediaTypes });
    // Reads the answer right after the call, so the handler has to decide synchronously, or this
    // throws.
    return answer.mock.calls[0]![0] as boolean;
  };
  // The first row is the page itself, the second a frame with the same kind of address. Capturing
  // the display is refused in both.
  expect(
    [true, false].map((isMainFrame) => [
      ask("media", isMainFrame, ["audio"]),
      ask("clipboard-read", isMainFrame),
      ask("display-capture", isMainFrame, ["audio"]),
    ]),
  ).toEqual([
    [true, true, false],
    [false, false, false],
  ]);
  expect(ask("fileSystem", false)).toBe(true); // Electron never says that the page itself asks
  app.quit();
});

test("a picture that Electron can't read ahead is left out, and the page alone may read what it has asked for", async () => {
  const { app, callsOf } = await start("win32");
  // Takes the handler registered last, and skips the filter that comes before it among the
  // arguments.
  const [, follow] = callsOf("onHeadersReceived").at(-1) as [unknown, (...values: unknown[]) => void];
  const receive = (name: string, details: object) => {
    const answer = vi.fn();
    const responseHeaders = { "Access-Control-Allow-Origin": ["https://own.test"] };
    const url = `https://a.test/${name}`;
    // The details come last, so they replace the defaults; headers given there replace the whole
    // set and aren't merged.
    follow({ url, statusCode: 200, responseHeaders, frame: { parent: null }, ...details }, answer);
    const { cancel, responseHeaders: changed } = answer.mock.calls[0]![0] as Answer;
    // "as it is" means that the handler handed back no such header, so the response keeps its own.
    return cancel ? "left out" : (changed?.["Access-Control-Allow-Origin"]?.join() ?? "as it is");
  };
  interface Answer {
    readonly cancel?: boolean;
    readonly responseHeaders?: Readonly<Record<string, readonly string[]>>;
  }
  const leads = (place: string) => ({ statusCode: 302, responseHeaders: { Location: [place] } });
  const drawing = { responseHeaders: { "content-type": ["image/svg+xml"] } };
  expect([
    receive("small", { resourceType: "image", responseHeaders: { "content-length": ["9"] } }),
    receive("small", { resourceType: "xhr" }),
    receive("moved", { resourceType: "image", ...leads("/endless") }),
    receive("endless", { resourceType: "image" }),
    receive("moved", { resourceType: "xhr", ...leads("/endless") }),
    receive("endless", { resourceType: "xhr" }),
    receive("endless", { resourceType: "xhr", frame: { parent: {} } }),
    receive("detour", { resourceType: "image", ...leads("https://192.168.1.1/restart") }),
    receive("detour", { resourceType: "xhr", ...leads("https://192.168.1.1/restart") }),
    receive("moved", { resourceType: "xhr", ...leads("https://192.168.1.1/restart") }),
    receive("drawing", { resourceType: "image", ...drawing }),
    receive("drawing", { resourceType: "xhr", ...drawing }),
  ]).toEqual([
    ...["as it is", "*", "as it is", "left out", "*", "*", "as it is", "left out", "as it is"],
    ...["left out", "left out", "*"],
  ]);
  app.quit();
});

test("nobody but the service learns the user's name from a certificate", async () => {
  const { app } = await start("win32");
  // Each host comes both as a URL and as a host with its port, and the handler has to recognize
  // either form.
  const refused = [
    "https://stranger.test/",
    "stranger.test:443",
    "https://api.maker.test/",
    "api.maker.test:443",
  ].filter((place) => {
    const event = { preventDefault: vi.fn() };
    const answer = vi.fn();
    app.emit("select-client-certificate", event, null, place, [{}], answer);
    // Refused means both: Electron's own choice is prevented, and the callback is called without a
    // certificate.
    return event.preventDefault.mock.calls.length === 1 && answer.mock.calls[0]?.length === 0;
  });
  expect(refused).toEqual(["https://stranger.test/", "stranger.test:443"]);
  app.quit();
});

test("a document stops no other, takes no keyboard, can look up no host ahead of its requests, and finds in no frame what would call one", async () => {
  const { app, callsOf } = await start("win32");
  // Compares the whole list, so another switch or another order fails; only the first value may
  // contain further features.
  expect(callsOf("appendSwitch")).toEqual([
    [
      "enable-features",
      expect.stringContaining(
        "IsolateSandboxedIframes:grouping/per-document,BlockingFocusWithoutUserActivation",
      ),
    ],
    ["disable-features", "JXLImageFormat"],
    ["blink-settings", "dnsPrefetchingEnabled=false"],
  ]);
  expect(callsOf("registerPreloadScript")).toEqual([
    [{ type: "frame", filePath: path.join(folder, "documents.cjs") }],
  ]);

  const published: string[] = [];
  const scriptsIn = async (frame: object) => {
    // The scripts act while they load, so they have to be loaded afresh for each frame.
    vi.resetModules();
    vi.stubGlobal("window", frame);
    vi.stubGlobal("RTCPeerConnection", class {});
    vi.stubGlobal("addEventListener", () => {});
    vi.doMock("electron", () => ({
      contextBridge: {
        // Rebuilds the function from its source, so it can't reach variables around it, and runs
        // it on this global object, where the check below looks for the result.
        executeInMainWorld: ({ func }: { func: () => void }) =>
          vm.runInThisContext(`(${func.toString()})()`) as void,
        exposeInMainWorld: (name: string) => published.push(name),
      },
    }));
    await import("#/bridge/electron-documents");
    await import("#/bridge/electron");
    expect("RTCPeerConnection" in globalThis).toBe(false);
  };
  vi.stubGlobal("top", {});
  // Another empty object is not the same as top, so this counts as a frame within the page;
  // passing top itself below makes it the page.
  await scriptsIn({});
  expect(published).toEqual([]);
  await scriptsIn(top!);
  expect(published).toContain("desktopShell");
  app.quit();
});

test("the browser prepares a menu over fields alone", async () => {
  const element = new EventTarget();
  vi.resetModules();
  vi.stubGlobal("window", {});
  vi.stubGlobal("top", {});
  // Puts the script's global listeners on the element, so that events dispatched there reach them
  // with the element as their target.
  vi.stubGlobal("addEventListener", element.addEventListener.bind(element));
  vi.doMock("electron", () => ({}));
  await import("#/bridge/electron");
  // dispatchEvent returns false once a listener has called preventDefault, so the filter keeps the
  // elements whose menu is allowed.
  const withMenu = ["P", "TEXTAREA", "IMG", "INPUT"].filter((tagName) =>
    Object.assign(element, { tagName }).dispatchEvent(new Event("contextmenu", { cancelable: true })),
  );
  expect(withMenu).toEqual(["TEXTAREA", "INPUT"]);
});

test("what a former user has left in the cache goes before Electron opens it, and the next sign-out clears it", async () => {
  const profile = path.join(folder, "profile");
  const cache = path.join(profile, "Cache");
  mkdirSync(cache, { recursive: true });
  writeFileSync(path.join(cache, "answer"), "alex@example.com");
  const { app, BrowserWindow, callsOf } = await start("win32");
  // The index is written when the app becomes ready. That it is there and the old answer isn't
  // shows that the folder was emptied before.
  expect(readdirSync(cache)).toEqual(["index"]);

  type Answer = (event: object, request: object) => Promise<unknown>;
  const answers = new Map(callsOf("ipcMain.handle") as [string, Answer][]);
  const [window] = BrowserWindow.getAllWindows();
  // Describes the caller as the program's own page: the window's contents, the application's
  // origin and no parent frame.
  const page = { sender: window!.webContents, senderFrame: { origin: "app://zavik-ai", parent: null } };
  const request = { kind: "method", serviceName: signinServiceId, method: "removeTraces", args: [] };
  expect(await answers.get(ipcChannel)!(page, request)).toEqual({ result: undefined });
  expect([callsOf("clearCache"), callsOf("flushStorageData")]).toEqual([[[]], [[]]]);
  app.quit();
});

test("the page grows and shrinks with the same hand", async () => {
  const { app, callsOf } = await start("win32");
  type Item = { readonly role?: string; readonly accelerator?: string; readonly submenu?: { items: Item[] } };
  const [menu] = callsOf("setApplicationMenu").at(-1) as [{ items: Item[] }];
  const zooms = menu.items.flatMap(({ submenu }) => submenu!.items).filter(({ role }) => role === "zoomIn");
  // Two items zoom in: one has no accelerator of its own, the other adds the key "=".
  expect(zooms.map(({ accelerator }) => accelerator)).toEqual([undefined, "CommandOrControl+="]);
  app.quit();
});
