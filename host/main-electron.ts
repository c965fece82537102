import path from "node:path";
import { createElectronShell } from "./shell/electron";
import { startHost } from "./start-host";
import { readStartOptions } from "./start-options";

const here = import.meta.dirname;
const resources = process.defaultApp ? path.join(here, "..") : process.resourcesPath;
const options = readStartOptions(process.argv, path.join(resources, "deployment.json"));
const { settings, developmentPort } = options;
const shell = createElectronShell({
  ...options,
  pages: { name: "zavik-ai", folder: path.join(here, "../page"), settings },
});
// Never awaited: Electron becomes ready only after this module has run.
startHost(shell, {
  bridgeScript: path.join(here, "bridge-electron.cjs"),
  settings,
  isDevelopment: developmentPort !== undefined,
}).catch((error: unknown) => console.error("[deva-diduded] failed to start", error));
