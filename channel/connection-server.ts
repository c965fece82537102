/*
 * Registers services with one transport adapter and answers the calls that clients make on them.
 * Registration ties a service to the adapter in two ways: the service gets the adapter for its own
 * sending, and the adapter gets a handler that runs the service's methods. The map of services
 * keeps what is needed to undo both when a service is unregistered or the server is disposed.
 */
import type { Disposable, Dispose } from "#/base/lifetime";
import type { ConnectionService } from "./connection-service";
import { serializeError } from "./error-transport";
import type { ConnectionServerAdapter } from "./server-adapter";

type AnyService = ConnectionService<any>;

interface ServerOptions {
  /** Hears of each call that fails, beside the client that made it. */
  readonly onInvokeError?: (error: unknown) => void;
}

/** Offers services to the clients of one transport, each under its name. */
export class ConnectionServer implements Disposable {
  readonly #services = new Map<string, { readonly service: AnyService; readonly unbind: Dispose }>();

  constructor(
    readonly adapter: ConnectionServerAdapter,
    private readonly options: ServerOptions = {},
  ) {}

  registerService(service: AnyService): void {
    const { name } = service;
    if (this.#services.has(name)) {
      console.warn(`[ConnectionServer] Service ${name} already registered.`);
      return;
    }
    // Throws if the service is bound already. As this comes before the handler is bound, a refused
    // service leaves neither a handler nor an entry in the map.
    service.__bindAdapter(this.adapter);
    const unbind = this.adapter.bindInvokeHandler(name, async (method, args, clientId) => {
      try {
        // The `await` keeps a rejected promise inside this `try`; a bare return would let it pass
        // the `catch`.
        return { result: await service.__invokeMethod(method, args, clientId) };
      } catch (error) {
        this.options.onInvokeError?.(error);
        return { error: serializeError(error) };
      }
    });
    this.#services.set(name, { service, unbind });
  }

  registerServices(services: readonly AnyService[]): void {
    for (const service of services) this.registerService(service);
  }

  /** Disposes a service and tells whether there was one of this name. */
  unregisterService(name: string): boolean {
    const registered = this.#services.get(name);
    if (!registered) return false;
    this.#services.delete(name);
    registered.unbind();
    registered.service.dispose();
    return true;
  }

  start(): void {
    this.adapter.start();
  }

  stop(): void {
    this.adapter.stop();
  }

  dispose(): void {
    // The adapter goes first, so no new call gets in while the services are disposed one by one.
    this.adapter.dispose();
    for (const name of [...this.#services.keys()]) this.unregisterService(name);
  }
}
