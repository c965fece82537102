import { mkdirSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import path from "node:path";
import { afterEach, beforeEach, expect, test } from "vitest";
import { HostService } from "./host-service";
import { FakeShell } from "./shell/fake";
import { titleBarOverlayFor } from "./title-bar";

let shell: FakeShell;
let service: HostService;
const savedPaths = new Set<string>();
beforeEach(() => {
  shell = new FakeShell();
  service = new HostService(shell, savedPaths, { save: async () => {} });
});
afterEach(() => {
  service.dispose();
  shell.dispose();
});

test.each([
  ["https://a.test/x y", "https://a.test/x%20y"],
  ["HTTP://a.test", "http://a.test/"],
  ["file:///etc/passwd", "Unsupported external URL protocol: file:"],
  ["ms-settings:display", "Unsupported external URL protocol: ms-settings:"],
  ["no address", "Invalid URL"],
])("opening %s outside gives %s", async (url, outcome) => {
  const result = await service.openExternal(url).catch((error: Error) => error.message);
  expect(result ?? shell.desktop.calls).toEqual(result ? outcome : [["openExternal", outcome]]);
});

test("a page opens what shows something, and only sees where a program lies", async () => {
  const folder = mkdtempSync(path.join(tmpdir(), "openable-"));
  for (const name of ["run.exe", "script.sh", "no-extension", "picture.PNG", "report.pdf"]) {
    writeFileSync(path.join(folder, name), "");
  }
  mkdirSync(path.join(folder, "Program.app"));
  symlinkSync(path.join(folder, "run.exe"), path.join(folder, "harmless.pdf"));
  const outcomes: Record<string, string | undefined> = {};
  const open = async (name: string, platform: NodeJS.Platform = "win32") => {
    shell.app.platform = platform;
    await service.openPath(path.join(folder, name));
    outcomes[`${name} ${platform}`] = shell.desktop.calls.at(-1)?.[0];
  };
  for (const name of ["run.exe", "script.sh", "no-extension", "harmless.pdf", "missing.pdf"])
    await open(name);
  for (const name of ["picture.PNG", "report.pdf", "Program.app", "."]) await open(name);
  for (const name of ["Program.app", "."]) await open(name, "darwin");
  rmSync(folder, { recursive: true });
  expect(outcomes).toEqual({
    "run.exe win32": "showItemInFolder",
    "script.sh win32": "showItemInFolder",
    "no-extension win32": "showItemInFolder",
    "harmless.pdf win32": "showItemInFolder",
    "missing.pdf win32": "showItemInFolder",
    "picture.PNG win32": "openPath",
    "report.pdf win32": "openPath",
    "Program.app win32": "openPath",
    ". win32": "openPath",
    "Program.app darwin": "showItemInFolder",
    ". darwin": "openPath",
  });
});

test("a file of another machine opens only when this run has saved it", async () => {
  const ways = [
    "\\\\server\\share\\",
    "//server/share/",
    "file://server/share/",
    "\\??\\UNC\\server\\share\\",
  ];
  for (const file of ways.map((folder) => `${folder}report.pdf`)) {
    await expect(service.openPath(file)).rejects.toThrow("other machines");
    await expect(service.showItemInFolder(file)).rejects.toThrow("other machines");
    savedPaths.add(file);
    await service.openPath(file);
    await service.showItemInFolder(file);
  }
  expect(shell.desktop.calls).toHaveLength(8);
});

test("the title bar takes the theme of the page, once a change and on Windows only", async () => {
  const window = await shell.createWindow({ width: 1, height: 1, bridgeScript: "" });
  const setTheme = async (theme: string) => {
    window.overlay = undefined;
    await service.setWindowsTheme(theme);
    return window.overlay;
  };
  shell.app.platform = "darwin";
  expect(await setTheme("dark")).toBeUndefined();
  shell.app.platform = "win32";
  expect(await setTheme("dark")).toEqual(titleBarOverlayFor("dark"));
  expect(await setTheme("dark")).toBeUndefined();
  expect(await setTheme("sepia")).toEqual(titleBarOverlayFor("light"));
  expect(await setTheme("light")).toBeUndefined();
});
