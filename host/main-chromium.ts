import os from "node:os";
import path from "node:path";
import { ChromiumShell } from "./shell/chromium";
import { startHost } from "./start-host";
import { readStartOptions } from "./start-options";

const here = import.meta.dirname;
const root = path.join(here, "../..");
const options = readStartOptions(process.argv, path.join(root, "deployment.json"));
const { settings, developmentPort, userDataPath } = options;
const shell = new ChromiumShell({
  ...options,
  pages: { name: "zavik-ai", folder: path.join(here, "../page"), settings },
  program: process.env["CHROMIUM"] ?? "chromium",
  userDataPath: userDataPath ?? path.join(os.homedir(), ".zavik-ai"),
  resourcesPath: path.join(root, "host/icons"),
  version: "0.0.0",
});
for (const signal of ["SIGINT", "SIGTERM"] as const) process.once(signal, () => shell.app.quit());
await startHost(shell, {
  bridgeScript: path.join(here, "bridge-chromium.js"),
  settings,
  isDevelopment: developmentPort !== undefined,
});
