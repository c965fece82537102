import { trackLifetime } from "./leaks";
import type { Disposable, Dispose } from "./lifetime";

type Listener<T> = (payload: T) => void;

/** An event of one kind. Calling it with a listener subscribes; the answer unsubscribes. */
export interface Event<T> extends Disposable {
  (listener: Listener<T>): Dispose;
  on(listener: Listener<T>): Dispose;
  /** Removes one listener and tells whether it was there, or removes all. */
  off(listener?: Listener<T>): boolean;
  size(): number;
}

const listenersOf = new WeakMap<object, Map<Listener<never>, Dispose | undefined>>();

export function createEvent<T = void>(): Event<T> {
  const listeners = new Map<Listener<T>, Dispose | undefined>();
  const on = (listener: Listener<T>): Dispose => {
    if (!listeners.has(listener)) listeners.set(listener, trackLifetime("An event listener"));
    return () => void off(listener);
  };
  const off = (listener?: Listener<T>): boolean => {
    const removed = listener ? [listener] : [...listeners.keys()];
    return removed.map((one) => (listeners.get(one)?.(), listeners.delete(one))).includes(true);
  };
  const event = Object.assign((listener: Listener<T>) => on(listener), {
    on,
    off,
    size: () => listeners.size,
    dispose: () => void off(),
  });
  listenersOf.set(event, listeners);
  return event;
}

/** Calls every listener in the order of adding. One that throws is logged, and the others still run. */
export function sendEvent<T>(event: Event<T> | undefined, payload: T): void {
  const listeners = event && (listenersOf.get(event) as Map<Listener<T>, unknown> | undefined);
  for (const listener of [...(listeners?.keys() ?? [])]) {
    try {
      listener(payload);
    } catch (error) {
      console.error("[event] a listener failed", error);
    }
  }
}
