import { EventEmitter } from "#/base/event-emitter";
import { type Disposable, DisposableBag } from "#/base/lifetime";
import { resultOf, ServiceNotFoundError } from "./error-transport";
import {
  type ClientEventFrame,
  type ClientId,
  decodeArguments,
  encodeArguments,
  type Reply,
  serverInvoke,
  serverInvokeResult,
} from "./frames";
import type { ConnectionServerAdapter } from "./server-adapter";

/**
 * The base of every service. Clients can call each of its methods by name, so whatever isn't meant for them is private
 * (`#name`) or begins with "__".
 */
export class ConnectionService<Events = Record<string, unknown>> implements Disposable {
  readonly name: string;
  /** Repeats what this service sends, for listeners on its own side. */
  readonly serverEvents = new EventEmitter<Events>();
  readonly clientEvents = new EventEmitter<Record<string, ClientEventFrame>>();

  readonly #waiting = new Map<number, (reply: Reply) => void>();
  #lastInvocationId = 0;
  #callerId: ClientId | undefined;
  #binding: { readonly adapter: ConnectionServerAdapter; readonly bag: DisposableBag } | undefined;

  constructor(name: string) {
    this.name = name;
  }

  /** Sends an event to one client, or to all when no id is given. */
  send<Name extends keyof Events & string>(event: Name, data: Events[Name], clientId?: ClientId): void {
    this.#adapter.send(this.name, { event, data }, clientId);
    (this.serverEvents as EventEmitter<any>).emit(event, data);
  }

  /** Calls a method that the client offers to this service. Without an id all are asked, and the first answer counts. */
  async invoke(clientId: ClientId | undefined, method: string, ...args: unknown[]): Promise<unknown> {
    const adapter = this.#adapter;
    // Wraps as the 32-bit number that it is on the wire.
    const id = (this.#lastInvocationId = (this.#lastInvocationId + 1) | 0);
    const reply = await new Promise<Reply>((resolve) => {
      this.#waiting.set(id, resolve);
      const data = { id, method, args: encodeArguments(args) };
      adapter.send(this.name, { event: serverInvoke, data }, clientId);
    });
    return resultOf(reply, `client service: ${clientId}, method: ${method}`);
  }

  dispose(): void {
    this.#binding?.bag.dispose();
    this.#binding = undefined;
    this.serverEvents.dispose();
    this.clientEvents.dispose();
    for (const answer of this.#waiting.values())
      answer({ error: new Error(`Service ${this.name} was disposed`) });
    this.#waiting.clear();
  }

  __bindAdapter(adapter: ConnectionServerAdapter): void {
    if (this.#binding) {
      throw new Error(`[ConnectionServer] Service ${this.name} already registered in another server.`);
    }
    const bag = new DisposableBag();
    this.#binding = { adapter, bag };
    bag.add(adapter.clientEvents.on(this.name, (frame) => this.#receive(frame)));
  }

  /** Runs the method that a client has named. */
  async __invokeMethod(method: string, args: readonly unknown[], clientId: ClientId): Promise<unknown> {
    const member: unknown = isReachable(method) ? this[method as keyof this] : undefined;
    if (typeof member !== "function") throw new ServiceNotFoundError(this.name, method);
    this.#callerId = clientId;
    try {
      return member.apply(this, decodeArguments(args));
    } finally {
      this.#callerId = undefined;
    }
  }

  /** Who calls the running method. Read it before the method first awaits: then other calls may run. */
  protected get callerId(): ClientId | undefined {
    return this.#callerId;
  }

  get #adapter(): ConnectionServerAdapter {
    if (!this.#binding) throw new Error(`[ConnectionServer] Service ${this.name} not registered.`);
    return this.#binding.adapter;
  }

  #receive(frame: ClientEventFrame): void {
    if (frame.event !== serverInvokeResult) {
      this.clientEvents.emit(frame.event, frame);
      return;
    }
    const { id, ...reply } = frame.data as Reply & { readonly id: number };
    const answer = this.#waiting.get(id);
    this.#waiting.delete(id);
    answer?.(reply);
  }
}

/** A name from outside reaches no member that every object has, such as its constructor. */
const isReachable = (method: string) => !method.startsWith("__") && !(method in Object.prototype);
