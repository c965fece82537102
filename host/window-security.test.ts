import { expect, test, vi } from "vitest";
import { MainWindow } from "./main-window";
import { ElectronWindow } from "./shell/electron-window";
import { FakeShell } from "./shell/fake";
import { WindowTheme } from "./window-theme";

type Listener = (...values: any[]) => void;

/** Stands in for Electron's own window, and keeps what it was made with. */
const { NativeWindow } = vi.hoisted(() => ({
  NativeWindow: class {
    readonly webContents = {
      listeners: new Map<string, Listener>(),
      openHandler: undefined as ((details: { url: string }) => object) | undefined,
      // Keeps one listener for each name; a second one would replace the first.
      on(name: string, listener: Listener) {
        this.listeners.set(name, listener);
      },
      setWindowOpenHandler(handler: (details: { url: string }) => object) {
        this.openHandler = handler;
      },
    };
    constructor(readonly options: { webPreferences: object }) {}
    on() {}
  },
}));
// Vitest moves this call above the imports, which is why NativeWindow is made in `vi.hoisted`.
vi.mock("electron", () => ({ BrowserWindow: NativeWindow, Menu: {} }));

const isolated = { contextIsolation: true, sandbox: true, nodeIntegration: false };

test("under Electron every window is isolated from the system, and only the application's own has the bridge", async () => {
  const shell = new FakeShell();
  const main = new MainWindow(shell, {
    bridgeScript: "bridge.cjs",
    webSecurity: true,
    theme: new WindowTheme(shell),
  });
  await main.open();
  const decided = shell.windows()[0]!;
  const window = new ElectronWindow(decided.options, false);
  const native = window.native as unknown as InstanceType<typeof NativeWindow>;
  // Compares the whole object, so an additional preference with a value fails the test as well.
  expect(native.options.webPreferences).toEqual({
    ...isolated,
    preload: "bridge.cjs",
    webSecurity: true,
    allowRunningInsecureContent: false,
  });

  window.onNewWindow(decided.newWindow);
  window.onNavigation(decided.navigation);
  const { openHandler, listeners } = native.webContents;
  // The opened window gets the isolation but no `preload`, so a bridge added there would fail
  // this.
  expect(openHandler!({ url: "blob:app://zavik-ai/1" })).toEqual({
    action: "allow",
    overrideBrowserWindowOptions: { webPreferences: isolated },
  });
  // Starts without handlers: those called below must have been attached by the "did-create-window"
  // listener.
  const opened = new NativeWindow({ webPreferences: {} });
  listeners.get("did-create-window")!(opened);
  const navigation = { url: "file:///etc/passwd", preventDefault: vi.fn() };
  opened.webContents.listeners.get("will-navigate")!(navigation);
  expect(navigation.preventDefault).toHaveBeenCalled();
  expect(opened.webContents.openHandler!({ url: "file:///etc/passwd" })).toMatchObject({ action: "deny" });

  main.dispose();
  shell.dispose();
});
