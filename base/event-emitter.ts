import { attempt } from "./attempt";
import { trackLifetime } from "./leaks";
import type { Disposable, Dispose } from "./lifetime";

/**
 * Named events, delivered at once and in the order of subscribing. Subscribing answers its own undo. A failing listener
 * is logged and stops no other.
 */
export class EventEmitter<Events> implements Disposable {
  readonly #listeners = new Map<keyof Events, Set<(value: never) => void>>();
  readonly #undos = new Set<Dispose>();

  on<Name extends keyof Events>(name: Name, listener: (value: Events[Name]) => void): Dispose {
    let listeners = this.#listeners.get(name);
    if (!listeners) this.#listeners.set(name, (listeners = new Set()));
    // Wrapped, so that one function can listen twice and each subscription ends alone.
    const own = (value: Events[Name]) => listener(value);
    listeners.add(own);
    const untrack = trackLifetime("An event listener");
    const undo = () => {
      untrack?.();
      listeners.delete(own);
      this.#undos.delete(undo);
    };
    this.#undos.add(undo);
    return undo;
  }

  once<Name extends keyof Events>(name: Name, listener: (value: Events[Name]) => void): Dispose {
    const stop = this.on(name, (value) => {
      stop();
      listener(value);
    });
    return stop;
  }

  emit<Name extends keyof Events>(
    name: Name,
    ...[value]: Events[Name] extends void ? [] : [value: Events[Name]]
  ): void {
    const listeners = this.#listeners.get(name);
    for (const listener of [...(listeners ?? [])]) {
      // An earlier listener may have ended this one.
      if (listeners!.has(listener))
        attempt("[EventEmitter] a listener failed", () => listener(value as never));
    }
  }

  dispose(): void {
    for (const undo of [...this.#undos]) undo();
  }
}
