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

const channel = "zavik-connection";

/** The globals that a page finds before its own code runs. */
export const bridgeGlobals = (port: BridgePort) => ({
  "zavik-connection-desktop-bridge": {
    ping: () => port.invoke(channel, { kind: "ping" }),
    invoke: (serviceName: string, method: string, args: readonly unknown[]) =>
      port.invoke(channel, { kind: "method", serviceName, method, args }),
    on: (listener: BridgeListener) => port.on(channel, listener),
    off: (listener: BridgeListener) => port.off(channel, listener),
    send: (serviceName: string, message: unknown) => port.send(channel, serviceName, message),
  },
  desktopShell: { invoke: (name: string, value?: unknown) => port.invoke(name, value) },
  vscode: { webUtils: { getPathForFile: (file: File) => port.pathForFile(file) } },
});
