import type { DeploymentSettings } from "#/contracts/deployment";
import type { Shell } from "./shell/shell";

export interface HostOptions {
  readonly bridgeScript: string;
  readonly settings: DeploymentSettings;
  /** The pages come from their development server. */
  readonly isDevelopment: boolean;
}

/** Starts the host, under whatever shell. Settles once the page has loaded, or when the application runs already. */
export async function startHost(shell: Shell, options: HostOptions): Promise<void> {
  const { app, pageOrigin } = shell;
  app.on("second-instance", () => shell.windows()[0]?.bringForward());
  app.on("window-all-closed", () => app.quit());
  if (!(await app.requestSingleInstanceLock())) {
    app.quit();
    return;
  }
  await app.whenReady();
  const window = await shell.createWindow({
    width: 1200,
    height: 800,
    minWidth: 800,
    minHeight: 600,
    bridgeScript: options.bridgeScript,
  });
  await window.load(`${pageOrigin}/`);
}
