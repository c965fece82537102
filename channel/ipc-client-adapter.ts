/*
 * Carries the client side of the service channel over a bridge object that the page is given.
 * Calls, pings and events go straight to the bridge, while events from the host come in through
 * one listener that emits them again under the name of their service. They arrive only between
 * `start` and `stop`.
 */
import { ConnectionClientAdapter } from "./client-adapter";
import type { EventFrame, Reply } from "./frames";

type Listener = (event: unknown, serviceName: string, frame: EventFrame) => void;

/** What the bridge script publishes in a page for the service channel. */
export interface ConnectionBridge {
  ping(): Promise<unknown>;
  invoke(serviceName: string, method: string, args: readonly unknown[]): Promise<Reply>;
  on(listener: Listener): void;
  off(listener: Listener): void;
  send(serviceName: string, frame: EventFrame): void;
}

/** The page's end of the channel to the host process. */
export class IpcClientAdapter extends ConnectionClientAdapter {
  /**
   * Kept in a field because `off` must get the same function that `on` got; a new arrow function
   * in each place would never be removed.
   */
  readonly #listener: Listener = (_event, serviceName, frame) => this.serverEvents.emit(serviceName, frame);

  constructor(private readonly bridge: ConnectionBridge) {
    super();
  }

  override send(serviceName: string, frame: EventFrame): void {
    this.bridge.send(serviceName, frame);
  }

  override async ping(): Promise<void> {
    await this.bridge.ping();
  }

  /**
   * A failed method shows up as `error` within the reply, and this method passes it on without
   * throwing it.
   */
  override invoke(serviceName: string, method: string, args: readonly unknown[]): Promise<Reply> {
    return this.bridge.invoke(serviceName, method, args);
  }

  override start(): void {
    this.bridge.on(this.#listener);
  }

  override stop(): void {
    this.bridge.off(this.#listener);
  }
}
