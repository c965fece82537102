import { attempt } from "./attempt";
import { trackLifetime } from "./leaks";
import type { Disposable, Dispose } from "./lifetime";

type AnyListener<Events> = <Name extends keyof Events>(name: Name, value: Events[Name]) => void;

/**
 * Named events, delivered at once and in the order of subscribing. Subscribing answers its own undo. A failing listener
 * is logged and stops no other.
 */
export class EventEmitter<Events> implements Disposable {
  readonly #listeners = new Map<keyof Events, Set<(value: never) => void>>();
  readonly #anyListeners = new Set<AnyListener<Events>>();
  readonly #undos = new Set<Dispose>();

  on<Name extends keyof Events>(name: Name, listener: (value: Events[Name]) => void): Dispose {
    let listeners = this.#listeners.get(name);
    if (!listeners) this.#listeners.set(name, (listeners = new Set()));
    return this.#keep(listeners, (value: Events[Name]) => listener(value));
  }

  once<Name extends keyof Events>(name: Name, listener: (value: Events[Name]) => void): Dispose {
    const stop = this.on(name, (value) => {
      stop();
      listener(value);
    });
    return stop;
  }

  /** Hears every event, after the listeners of its name. */
  onAny(listener: AnyListener<Events>): Dispose {
    return this.#keep(this.#anyListeners, (name, value) => listener(name, value));
  }

  emit<Name extends keyof Events>(
    name: Name,
    ...[value]: Events[Name] extends void ? [] : [value: Events[Name]]
  ): void {
    callEach(this.#listeners.get(name), (listener) => listener(value as never));
    callEach(this.#anyListeners, (listener) => listener(name, value as Events[Name]));
  }

  /** Tells whether anybody hears this event. */
  has(name: keyof Events): boolean {
    return this.#anyListeners.size > 0 || !!this.#listeners.get(name)?.size;
  }

  dispose(): void {
    for (const undo of [...this.#undos]) undo();
  }

  #keep<Listener>(listeners: Set<Listener>, listener: Listener): Dispose {
    const untrack = trackLifetime("An event listener");
    listeners.add(listener);
    const undo = () => {
      untrack?.();
      listeners.delete(listener);
      this.#undos.delete(undo);
    };
    this.#undos.add(undo);
    return undo;
  }
}

function callEach<Listener>(
  listeners: ReadonlySet<Listener> = new Set(),
  call: (listener: Listener) => void,
): void {
  for (const listener of [...listeners]) {
    // An earlier listener may have ended this one.
    if (listeners.has(listener)) attempt("[EventEmitter] a listener failed", () => call(listener));
  }
}
