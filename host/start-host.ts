import path from "node:path";
import { ConnectionServer } from "#/channel/connection-server";
import type { DeploymentSettings } from "#/contracts/deployment";
import { keyStoreRequest } from "#/contracts/host/key-store";
import { leadsToActingService } from "#/contracts/own-services";
import { applicationMenus } from "./application-menu";
import { HostService } from "./host-service";
import { IpcServerAdapter } from "./ipc-server-adapter";
import { answerKeyStoreRequest } from "./key-store";
import { migrateLegacyCookies, removeLegacyConfigFile } from "./legacy-files";
import { MainWindow } from "./main-window";
import { ownPageChannel } from "./own-page-channel";
import { pictureRule } from "./picture-rule";
import { responseHeaderRule } from "./response-headers";
import { SaveToService } from "./save-to/save-to-service";
import type { Shell } from "./shell/shell";
import { SigninService } from "./signin-service";
import { bucketDuration } from "./telemetry/bucket-duration";
import { TelemetryService } from "./telemetry/telemetry-service";
import { Traces } from "./traces/traces";
import { UpdateService } from "./update/update-service";
import type { LoadUpdater } from "./update/updater";
import { WindowTheme } from "./window-theme";

export interface HostOptions {
  readonly bridgeScript: string;
  readonly settings: DeploymentSettings;
  /** The pages come from their development server. */
  readonly isDevelopment: boolean;
  /** The shell's own updater unless a test brings another. */
  readonly loadUpdater?: LoadUpdater;
}

/** The build puts the revision here from which it was made. */
declare const __APP_COMMIT__: string | undefined;
const appCommit = typeof __APP_COMMIT__ === "string" ? __APP_COMMIT__ : "unknown";

/**
 * What the pages may use: recording, the clipboard, picked files, the whole screen, and a cloud on this machine or in its
 * own network. There lies every service for a proxy that gives them addresses of its own, and for a private installation.
 */
const permissions = new Set([
  "microphone",
  "clipboard-read",
  "clipboard-sanitized-write",
  "fileSystem",
  "fullscreen",
  "loopback-network",
  "local-network",
  "local-network-access",
]);

/** Starts the host, under whatever shell. Settles once the page has loaded, or when the application runs already. */
export async function startHost(shell: Shell, options: HostOptions): Promise<void> {
  const startedAt = performance.now();
  const { app, session, pageOrigin } = shell;
  const { settings, isDevelopment } = options;
  const urlScheme = isDevelopment ? "zavik-ai-local" : "zavik-ai";
  const webSecurity = !(isDevelopment && process.env["DISABLE_WEB_SECURITY"] === "1");
  const linkAmong = (argv: readonly string[]) =>
    argv.find((argument) => argument.startsWith(`${urlScheme}://`));

  app.setAsDefaultProtocolClient(urlScheme);
  if (!(await app.requestSingleInstanceLock())) {
    console.log("The window is open already, and comes to the front.");
    app.quit();
    return;
  }

  const traces = new Traces(app);
  traces.remove();

  const channel = ownPageChannel(shell);
  const server = new ConnectionServer(new IpcServerAdapter(channel), {
    onInvokeError(error) {
      if (process.env["DEBUG"]) console.warn("[zavik-connection] invoke throws: ", error);
    },
  });
  const signin = new SigninService(session, urlScheme, traces);
  const telemetry = new TelemetryService({
    app,
    appCommit,
    destination: settings.telemetry,
  });
  const { loadUpdater } = options;
  const updates = new UpdateService({ shell, releaseURL: settings.releaseURL, telemetry, loadUpdater });
  const savedPaths = new Set<string>();
  const theme = new WindowTheme(shell);
  server.start();
  server.registerServices([
    new HostService(shell, savedPaths, theme),
    signin,
    updates,
    new SaveToService(shell, savedPaths),
    telemetry,
  ]);

  const window = new MainWindow(shell, { bridgeScript: options.bridgeScript, webSecurity, theme });
  channel.handle("set-locale", (value) => {
    const locale = String(value);
    window.setLocale(locale);
    app.setMenus(applicationMenus(app, locale));
  });
  channel.handle(keyStoreRequest, (request) => answerKeyStoreRequest(shell.desktop, request));

  // macOS hands a link to the running program; elsewhere the system starts the program again with it.
  const openLink = (link: string | undefined) => {
    if (link) signin.openLink(link);
    window.bringForward();
  };
  app.on("open-url", openLink);
  app.on("second-instance", (argv) => openLink(linkAmong(argv)));

  app.on("window-all-closed", () => {
    if (app.platform !== "darwin") app.quit();
  });
  app.on("activate", () => {
    if (shell.windows().length === 0) window.bringForward();
  });
  // Not before: a page whose work isn't finished may keep the application, and needs its services.
  app.on("will-quit", ({ waitFor }) => {
    const session_duration_ms = bucketDuration(performance.now() - startedAt);
    const reason = window.quitReason ?? "user";
    void telemetry.capture("app_quit", { reason, session_duration_ms });
    const sent = telemetry.scheduleShutdown();
    if (reason === "user") waitFor(sent); // an installer doesn't wait
    window.dispose();
    server.dispose();
  });

  await app.whenReady();
  app.setMenus(applicationMenus(app, app.locale));
  app.setDockIcon(path.join(app.resourcesPath, "icon-mac.png"));
  await removeLegacyConfigFile(app).catch(warning("cleanup legacy config file"));
  await migrateLegacyCookies(app).catch(warning("migrate legacy user data"));
  session.onHeadersReceived(
    settings.watchedAddresses,
    responseHeaderRule(pageOrigin, settings.objectStorageDomain),
  );
  session.onPictureReceived(pictureRule(settings, pageOrigin));
  // There a request with the user's cookies counts as the user's wish.
  session.refuseMedia((url) => leadsToActingService(settings, url));
  session.onPermissionRequest(
    ({ permission, origin }) => origin === pageOrigin && (!webSecurity || permissions.has(permission)),
  );
  await window.open();

  const startup_ms = bucketDuration(performance.now() - startedAt);
  const launched_via = linkAmong(app.argv) ? "protocol" : "icon";
  void telemetry.capture("app_launched", {
    is_first_run: await telemetry.isFirstRun(),
    startup_ms,
    launched_via,
  });
  updates.restoreApplyOutcome().catch(warning("restore update apply outcome"));
}

/** What to do with the failure of a step that the application can do without. */
const warning = (what: string) => (error: unknown) => console.warn(`[deva-diduded] failed to ${what}`, error);
