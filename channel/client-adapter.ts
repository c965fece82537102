import { EventEmitter } from "#/base/event-emitter";
import type { Disposable } from "#/base/lifetime";
import type { EventFrame, Reply } from "./frames";

/** The client's end of a transport. */
export abstract class ConnectionClientAdapter implements Disposable {
  /** What the server's services send, under the name of the service. */
  readonly serverEvents = new EventEmitter<Record<string, EventFrame>>();

  abstract send(serviceName: string, frame: EventFrame): void;
  /** Ends as soon as the server answers. */
  abstract ping(): Promise<void>;
  abstract invoke(serviceName: string, method: string, args: readonly unknown[]): Promise<Reply>;
  abstract start(): void;
  abstract stop(): void;

  dispose(): void {
    this.serverEvents.dispose();
    this.stop();
  }
}
