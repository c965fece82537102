import { EventEmitter } from "#/base/event-emitter";
import type { Disposable, Dispose } from "#/base/lifetime";
import { serializeError, ServiceNotFoundError } from "./error-transport";
import type { ClientEventFrame, ClientId, EventFrame, Reply } from "./frames";

type InvokeHandler = (method: string, args: readonly unknown[], clientId: ClientId) => Promise<Reply>;

/** The server's end of a transport. Names of services tell all traffic apart. */
export abstract class ConnectionServerAdapter implements Disposable {
  /** What clients send, under the name of the service. */
  readonly clientEvents = new EventEmitter<Record<string, ClientEventFrame>>();
  readonly #handlers = new Map<string, InvokeHandler>();

  /** Sends to one client, or to all when no id is given. A client that has gone gets nothing. */
  abstract send(serviceName: string, frame: EventFrame, clientId?: ClientId): void;
  abstract start(): void;
  abstract stop(): void;

  bindInvokeHandler(serviceName: string, handler: InvokeHandler): Dispose {
    this.#handlers.set(serviceName, handler);
    return () => this.#handlers.delete(serviceName);
  }

  async invokeServiceMethod(
    serviceName: string,
    method: string,
    args: readonly unknown[],
    clientId: ClientId,
  ): Promise<Reply> {
    const handler = this.#handlers.get(serviceName);
    if (!handler) return { error: serializeError(new ServiceNotFoundError(serviceName, method)) };
    return handler(method, args, clientId);
  }

  dispose(): void {
    this.clientEvents.dispose();
    this.stop();
    this.#handlers.clear();
  }
}
