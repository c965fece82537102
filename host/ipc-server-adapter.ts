import { DisposableBag } from "#/base/lifetime";
import type { ClientId, EventFrame } from "#/channel/frames";
import { ipcChannel, type IpcRequest } from "#/channel/ipc-protocol";
import { ConnectionServerAdapter } from "#/channel/server-adapter";
import type { HostChannel } from "./shell/shell";

/** The host's end of the channel to its pages. A client is a window, and its id the window's. */
export class IpcServerAdapter extends ConnectionServerAdapter {
  #bag: DisposableBag | undefined;

  constructor(private readonly channel: HostChannel) {
    super();
  }

  override send(serviceName: string, frame: EventFrame, clientId?: ClientId): void {
    this.channel.send(clientId as number | undefined, ipcChannel, serviceName, frame);
  }

  override start(): void {
    this.stop();
    const bag = (this.#bag = new DisposableBag());
    bag.add(
      this.channel.handle(ipcChannel, (value, { windowId }) => {
        const request = value as IpcRequest;
        if (request.kind !== "method") return undefined;
        return this.invokeServiceMethod(request.serviceName, request.method, request.args, windowId);
      }),
    );
    bag.add(
      this.channel.onMessage(ipcChannel, ([serviceName, frame], { windowId }) => {
        if (!frame) return;
        this.clientEvents.emit(serviceName as string, { ...(frame as EventFrame), clientId: windowId });
      }),
    );
  }

  override stop(): void {
    this.#bag?.dispose();
    this.#bag = undefined;
  }
}
