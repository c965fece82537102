import { spawn } from "node:child_process";
import path from "node:path";
import { parseArgs } from "node:util";
import { needChromium } from "./chromium.mjs";
import { findElectron } from "./electron.mjs";
import { root } from "./root.mjs";

/**
 * Opens the application's window with the flags of our own command line, and answers the exit code once it has closed.
 * Electron shows it, or else the installed Chromium; one that the variable CHROMIUM names goes first.
 */
export async function openWindow(deployment, environment = {}) {
  const { values } = parseArgs({
    allowPositionals: true, // links to the application
    options: {
      "user-data-dir": { type: "string" },
      "remote-debugging-port": { type: "string" },
      headless: { type: "boolean" },
    },
  });
  const flags = [`--deployment=${deployment}`, ...process.argv.slice(2)];
  const { DISPLAY, WAYLAND_DISPLAY } = process.env;
  const hasDisplay = process.platform !== "linux" || DISPLAY || WAYLAND_DISPLAY;
  if (!hasDisplay && !values.headless) {
    console.log("There is no display, so the window stays invisible.");
    flags.push("--headless");
  }

  const electron = process.env.CHROMIUM ? undefined : findElectron();
  const program = electron ?? process.execPath;
  const args = electron
    ? [...electronSwitches(flags), root, ...flags]
    : ["--enable-source-maps", path.join(root, "out/host/main-chromium.mjs"), ...flags];
  const env = { ...process.env, ...environment, ...(electron ? {} : { CHROMIUM: needChromium() }) };
  // Over the channel the host notices a kill of ours, after which its cloud is gone.
  const host = spawn(program, args, { cwd: root, env, stdio: ["inherit", "inherit", "inherit", "ipc"] });
  // The terminal interrupts the host too, which then quits in order.
  process.on("SIGINT", () => {});
  process.on("SIGHUP", () => {});
  process.on("SIGTERM", () => host.kill("SIGTERM"));
  return new Promise((resolve) => {
    host.on("exit", (code) => resolve(code ?? 1));
  });
}

function electronSwitches(flags) {
  if (process.platform !== "linux") return [];
  return [
    ...(process.getuid?.() === 0 ? ["--no-sandbox"] : []), // as root, and only then, it won't start with one
    ...(flags.includes("--headless") ? ["--ozone-platform=headless"] : []),
  ];
}
