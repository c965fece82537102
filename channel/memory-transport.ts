/*
 * Connects a server and its clients by direct method calls within one page. A client adapter hands
 * its events and calls to the server adapter, which emits the events or runs the handler bound for
 * the service. For the way back, a client's `start` leaves a receiver under its id, and the
 * server's `send` looks receivers up there.
 */
import type { Dispose } from "#/base/lifetime";
import { ConnectionClientAdapter } from "./client-adapter";
import { ConnectionClient } from "./connection-client";
import { ConnectionServer } from "./connection-server";
import type { ClientId, EventFrame, Reply } from "./frames";
import { ConnectionServerAdapter } from "./server-adapter";

type Receive = (serviceName: string, frame: EventFrame) => void;

/** Serves clients in the same page. Values are handed over as they are, not copied. */
export class MemoryServerAdapter extends ConnectionServerAdapter {
  readonly #clients = new Map<ClientId, Receive>();
  #started = false;

  connect(clientId: ClientId, receive: Receive): Dispose {
    // An id has one receiver: connecting again under the same id replaces the earlier one.
    this.#clients.set(clientId, receive);
    return () => this.#clients.delete(clientId);
  }

  receive(clientId: ClientId, serviceName: string, frame: EventFrame): void {
    // Until `start`, events are dropped silently, whereas calls are rejected. `clientId` comes
    // after the spread, so it wins over a field of that name in the frame.
    if (this.#started) this.clientEvents.emit(serviceName, { ...frame, clientId });
  }

  async receiveInvocation(clientId: ClientId, serviceName: string, method: string, args: readonly unknown[]) {
    if (!this.#started) throw new Error("No invoke handler");
    return this.invokeServiceMethod(serviceName, method, args, clientId);
  }

  override send(serviceName: string, frame: EventFrame, clientId?: ClientId): void {
    // Compares with undefined, so that 0 or "" still counts as an id. For an id that isn't
    // connected the list is `[undefined]`, which the optional call below skips.
    const receivers = clientId === undefined ? [...this.#clients.values()] : [this.#clients.get(clientId)];
    for (const receive of receivers) receive?.(serviceName, frame);
  }

  override start(): void {
    this.#started = true;
  }

  override stop(): void {
    this.#started = false;
  }
}

export class MemoryClientAdapter extends ConnectionClientAdapter {
  #disconnect: Dispose | undefined;

  constructor(
    private readonly clientId: ClientId,
    private readonly server: MemoryServerAdapter,
  ) {
    super();
  }

  override send(serviceName: string, frame: EventFrame): void {
    this.server.receive(this.clientId, serviceName, frame);
  }

  override async ping(): Promise<void> {}

  override invoke(serviceName: string, method: string, args: readonly unknown[]): Promise<Reply> {
    return this.server.receiveInvocation(this.clientId, serviceName, method, args);
  }

  /**
   * Needed only for hearing the server: `send` and `invoke` reach it without a receiver.
   */
  override start(): void {
    this.#disconnect = this.server.connect(this.clientId, (name, frame) =>
      this.serverEvents.emit(name, frame),
    );
  }

  override stop(): void {
    this.#disconnect?.();
  }
}

/** A server and its client within one page. The caller registers services and starts both. */
export function createInPageConnection(): { server: ConnectionServer; client: ConnectionClient } {
  const adapter = new MemoryServerAdapter();
  const client = new ConnectionClient(new MemoryClientAdapter("zavik-web-client", adapter));
  return { server: new ConnectionServer(adapter), client };
}
