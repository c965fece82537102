import type { EventEmitter } from "#/base/event-emitter";

declare const serviceType: unique symbol;

/**
 * The name of a service on the wire. It carries the service's interface as its type, so that `use(id)` answers a client
 * of the right type. The methods of such an interface answer promises; `serverEvents` names the events that the service
 * tells its clients.
 */
export type ServiceId<Service> = string & { readonly [serviceType]?: Service };

/** The events of a service, as its clients hear them. */
export type ServiceEvents<Events> = Pick<EventEmitter<Events>, "on">;
