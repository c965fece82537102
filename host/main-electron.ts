import path from "node:path";
import { missingSettings } from "#/contracts/missing-settings";
import { refuseStart } from "./refuse-start";
import { createElectronShell } from "./shell/electron";
import { startHost } from "./start-host";
import { checkoutProfile, readStartOptions } from "./start-options";

const here = import.meta.dirname;
const resources = process.defaultApp ? path.join(here, "..") : process.resourcesPath;
const settingsFile = path.join(resources, "deployment.json");
// A packaged program takes no other pages and no other cloud: these would see all that its user does.
const options = process.defaultApp
  ? readStartOptions(process.argv, settingsFile)
  : readStartOptions([], settingsFile, {});
const { settings, developmentPort } = options;
const shell = createElectronShell({
  ...options,
  userDataPath: options.userDataPath ?? (process.defaultApp ? checkoutProfile : undefined),
  pages: { name: "zavik-ai", folder: path.join(here, "../page"), settings },
  documentScript: path.join(here, "documents-electron.cjs"),
});
process.once("disconnect", () => shell.app.quit()); // the start script was killed
const missing = missingSettings(settings);
// Never awaited: Electron becomes ready only after this module has run.
const start =
  missing.length > 0
    ? refuseStart(shell, missing)
    : startHost(shell, {
        bridgeScript: path.join(here, "bridge-electron.cjs"),
        settings,
        isDevelopment: developmentPort !== undefined,
      });
start.catch((error: unknown) => console.error("[deva-diduded] failed to start", error));
