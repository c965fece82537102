import path from "node:path";
import { version } from "../package.json";
import { ChromiumShell } from "./shell/chromium";
import { startHost } from "./start-host";
import { checkoutProfile, readStartOptions } from "./start-options";

const here = import.meta.dirname;
const root = path.join(here, "../..");
const options = readStartOptions(process.argv, path.join(here, "../deployment.json"));
const { settings, developmentPort, userDataPath } = options;
const shell = new ChromiumShell({
  ...options,
  pages: { name: "zavik-ai", folder: path.join(here, "../page"), settings },
  program: process.env["CHROMIUM"] ?? "chromium",
  userDataPath: userDataPath ?? checkoutProfile,
  resourcesPath: path.join(root, "host/icons"),
  version,
});
// What still runs then, such as a download, doesn't keep the process.
shell.app.once("before-quit", () => void setTimeout(() => process.exit(), 5000).unref());
for (const signal of ["SIGINT", "SIGTERM", "SIGHUP"] as const) process.once(signal, () => shell.app.quit());
process.once("disconnect", () => shell.app.quit()); // whoever started us was killed
process.channel?.unref();
await startHost(shell, {
  bridgeScript: path.join(here, "bridge-chromium.js"),
  settings,
  isDevelopment: developmentPort !== undefined,
});
