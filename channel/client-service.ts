import { EventEmitter } from "#/base/event-emitter";
import type { Disposable } from "#/base/lifetime";
import type { ConnectionClient } from "./connection-client";
import { serializeError } from "./error-transport";
import { decodeArguments, serverInvoke, serverInvokeResult, type ServerInvocation } from "./frames";

/** What a client offers its service to call. */
export type InvokeHandlers = Readonly<Record<string, (...args: any[]) => unknown>>;

/** One client of a service, with what it has beside the service's own methods. */
export interface ClientService extends Disposable {
  readonly name: string;
  readonly serverEvents: EventEmitter<Record<string, unknown>>;
  /** Repeats what this client sends. */
  readonly clientEvents: EventEmitter<Record<string, unknown>>;
  invoke(method: string, ...args: unknown[]): Promise<unknown>;
  send(event: string, data?: unknown): void;
}

/** An object of the service's own type, so that callers need not know where the service lives. */
export type ServiceClient<Service> = Service & Omit<ClientService, keyof Service>;

export function createClientService(
  connection: ConnectionClient,
  name: string,
  handlers: InvokeHandlers = {},
): ClientService {
  const serverEvents: ClientService["serverEvents"] = new EventEmitter();
  const clientEvents: ClientService["clientEvents"] = new EventEmitter();
  const stop = connection.adapter.serverEvents.on(name, ({ event, data }) => {
    if (event === serverInvoke) void answer(data as Partial<ServerInvocation> | undefined);
    else serverEvents.emit(event, data);
  });

  async function answer(data: Partial<ServerInvocation> = {}): Promise<void> {
    const reply = await runHandler(handlers, data).then(
      (result) => ({ result }),
      (error: unknown) => ({ error: serializeError(error) }),
    );
    connection.send(name, serverInvokeResult, { id: data.id, ...reply });
  }

  const client: ClientService = {
    name,
    serverEvents,
    clientEvents,
    invoke: (method, ...args) => connection.invoke(name, method, ...args),
    send(event, data) {
      connection.send(name, event, data);
      clientEvents.emit(event, data);
    },
    dispose() {
      stop();
      serverEvents.dispose();
      clientEvents.dispose();
    },
  };
  return withMethods(client);
}

/** Makes every name that the client doesn't know a method of the service. */
function withMethods(client: ClientService): ClientService {
  const members: ClientService & Record<string | symbol, unknown> = { ...client };
  return new Proxy(members, {
    get(_target, name) {
      // An object with a method "then" would be taken for a promise.
      if (typeof name === "string" && name !== "then" && !(name in members)) {
        // Kept, so that a method is the same function whenever it is read.
        members[name] = (...args: unknown[]) => client.invoke(name, ...args);
      }
      return members[name];
    },
  });
}

async function runHandler(handlers: InvokeHandlers, data: Partial<ServerInvocation>): Promise<unknown> {
  const { id, method, args } = data;
  if (id === undefined || !method || !args) {
    throw new Error(`Corrupted server invoke data ${JSON.stringify(data)}`);
  }
  const handler = Object.hasOwn(handlers, method) ? handlers[method] : undefined;
  if (!handler) {
    throw Object.assign(new Error(JSON.stringify(data)), { name: "MethodNotFoundError" });
  }
  return handler.apply(handlers, Array.isArray(args) ? decodeArguments(args) : []);
}
