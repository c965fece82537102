/** The channel over which the service channel runs between a page and the host. */
export const ipcChannel = "zavik-connection";

/** What a page asks there. Events go as messages: the name of the service, and the event. */
export type IpcRequest =
  | { readonly kind: "ping" }
  | {
      readonly kind: "method";
      readonly serviceName: string;
      readonly method: string;
      readonly args: readonly unknown[];
    };
