import { DisposableBag } from "#/base/lifetime";
import type { ClientId, EventFrame } from "#/channel/frames";
import { ConnectionServerAdapter } from "#/channel/server-adapter";
import type { HostChannel, ShellWindow } from "./shell/shell";

const channelName = "zavik-connection";

interface Invocation {
  readonly kind: "method";
  readonly serviceName: string;
  readonly method: string;
  readonly args: readonly unknown[];
}

/** The host's end of the channel to its pages. A client is a window, and its id the window's. */
export class IpcServerAdapter extends ConnectionServerAdapter {
  #bag: DisposableBag | undefined;

  constructor(
    private readonly channel: HostChannel,
    private readonly windows: () => readonly ShellWindow[],
  ) {
    super();
  }

  override hasClient(clientId: ClientId): boolean {
    return this.getAllClientIds().includes(clientId);
  }

  override getAllClientIds(): ClientId[] {
    return this.windows().map(({ id }) => id);
  }

  override send(serviceName: string, frame: EventFrame, clientId?: ClientId): void {
    this.channel.send(clientId as number | undefined, channelName, serviceName, frame);
  }

  override start(): void {
    this.stop();
    const bag = (this.#bag = new DisposableBag());
    bag.add(
      this.channel.handle(channelName, (value, { windowId }) => {
        const request = value as Invocation | { readonly kind: "ping" };
        if (request.kind !== "method") return undefined;
        return this.invokeServiceMethod(request.serviceName, request.method, request.args, windowId);
      }),
    );
    bag.add(
      this.channel.onMessage(channelName, ([serviceName, frame], { windowId }) => {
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
