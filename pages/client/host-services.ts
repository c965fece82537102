import { ConnectionClient } from "#/channel/connection-client";
import { type ConnectionBridge, IpcClientAdapter } from "#/channel/ipc-client-adapter";
import { hostServiceId } from "#/contracts/host/host-actions";
import { type KeyStoreAnswer, type KeyStoreRequest, keyStoreRequest } from "#/contracts/host/key-store";
import { signinServiceId } from "#/contracts/host/signin";
import { telemetryServiceId } from "#/contracts/host/telemetry";
import { updateServiceId } from "#/contracts/host/updates";
import { SaveToClient } from "./save-to/save-to-service";

/** What the bridge script publishes in a page of the desktop application. */
interface BridgeGlobals {
  readonly "zavik-connection-desktop-bridge": ConnectionBridge;
  readonly desktopShell?: { invoke(name: string, value?: unknown): Promise<unknown> };
}

export type HostServices = ReturnType<typeof connect>;

const globals = globalThis as unknown as BridgeGlobals;

/** The services of the host process. In the web build there are none. */
export const hostServices: HostServices | undefined = globals.desktopShell && connect(globals.desktopShell);

function connect(shell: NonNullable<BridgeGlobals["desktopShell"]>) {
  const connection = new ConnectionClient(new IpcClientAdapter(globals["zavik-connection-desktop-bridge"]));
  connection.start();
  return {
    host: connection.use(hostServiceId),
    signin: connection.use(signinServiceId),
    updates: connection.use(updateServiceId),
    saveTo: new SaveToClient(connection),
    telemetry: connection.use(telemetryServiceId),
    /** Puts the menus and the tray into the language of the page. */
    setLocale: (language: string) => shell.invoke("set-locale", language),
    askKeyStore: async (request: KeyStoreRequest) =>
      (await shell.invoke(keyStoreRequest, request)) as KeyStoreAnswer,
  };
}
