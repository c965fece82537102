import { ipcChannel, type IpcRequest } from "#/channel/ipc-protocol";

/** What a shell gives its bridge script. */
export interface BridgePort {
  invoke(name: string, value?: unknown): Promise<unknown>;
  send(name: string, ...values: readonly unknown[]): void;
  on(name: string, listener: BridgeListener): void;
  off(name: string, listener: BridgeListener): void;
  pathForFile(file: File): string;
}

/** Hears the shell's own event, and then the values that the host sent. */
export type BridgeListener = (event: unknown, ...values: unknown[]) => void;

/** The globals that a page finds before its own code runs. */
export const bridgeGlobals = (port: BridgePort) => ({
  "zavik-connection-desktop-bridge": {
    ping: () => port.invoke(ipcChannel, { kind: "ping" } satisfies IpcRequest),
    invoke: (serviceName: string, method: string, args: readonly unknown[]) =>
      port.invoke(ipcChannel, { kind: "method", serviceName, method, args } satisfies IpcRequest),
    on: (listener: BridgeListener) => port.on(ipcChannel, listener),
    off: (listener: BridgeListener) => port.off(ipcChannel, listener),
    send: (serviceName: string, message: unknown) => port.send(ipcChannel, serviceName, message),
  },
  desktopShell: { invoke: (name: string, value?: unknown) => port.invoke(name, value) },
  vscode: { webUtils: { getPathForFile: (file: File) => port.pathForFile(file) } },
});
