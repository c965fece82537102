import { type Disposable, DisposableBag } from "#/base/lifetime";
import { retry } from "#/base/retry";
import { singleFlight } from "#/base/single-flight";
import type { ConnectionClientAdapter } from "./client-adapter";
import { createClientService, type InvokeHandlers, type ServiceClient } from "./client-service";
import { resultOf } from "./error-transport";
import { encodeArguments } from "./frames";
import type { ServiceId } from "./service-id";

/** Reaches the services at the other end of one transport. */
export class ConnectionClient implements Disposable {
  /** Ends as soon as the server answers, and fails when it doesn't for some seconds. */
  readonly ready = singleFlight(() =>
    retry(() => this.adapter.ping(), { tries: 21, pauseMs: 200, growth: 1 }),
  );

  readonly #bag = new DisposableBag();

  constructor(readonly adapter: ConnectionClientAdapter) {
    this.#bag.add(adapter);
  }

  /** Answers a client of the service. The service may call the handlers that it is given. */
  use<Service>(id: ServiceId<Service>, handlers?: InvokeHandlers): ServiceClient<Service> {
    const client: unknown = this.#bag.add(createClientService(this, id, handlers));
    return client as ServiceClient<Service>;
  }

  send(serviceName: string, event: string, data?: unknown): void {
    this.adapter.send(serviceName, { event, data });
  }

  async invoke(serviceName: string, method: string, ...args: unknown[]): Promise<unknown> {
    const reply = await this.adapter.invoke(serviceName, method, encodeArguments(args));
    return resultOf(reply, `service: ${serviceName}, method: ${method}`);
  }

  start(): void {
    this.adapter.start();
  }

  stop(): void {
    this.adapter.stop();
  }

  dispose(): void {
    this.#bag.dispose();
  }
}
