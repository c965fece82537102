import { attempt } from "./attempt";
import { trackLifetime } from "./leaks";
import type { Disposable, Dispose } from "./lifetime";

type Listener<T> = (payload: T) => void;

/** An event of one kind. Calling it with a listener subscribes; the answer unsubscribes. */
export interface CallableEvent<T> extends Disposable {
  (listener: Listener<T>): Dispose;
  on(listener: Listener<T>): Dispose;
  /** Removes one listener and tells whether it was there, or removes all. */
  off(listener?: Listener<T>): boolean;
  size(): number;
}

/** The listeners of each event with the end of their leak check. Only `sendEvent` may call them. */
const listenersOf = new WeakMap<object, Map<Listener<never>, Dispose | undefined>>();

export function createEvent<T = void>(): CallableEvent<T> {
  const listeners = new Map<Listener<T>, Dispose | undefined>();
  const on = (listener: Listener<T>): Dispose => {
    if (!listeners.has(listener)) listeners.set(listener, trackLifetime("An event listener"));
    return () => void remove(listener);
  };
  const remove = (listener: Listener<T>): boolean => {
    listeners.get(listener)?.();
    return listeners.delete(listener);
  };
  const removeAll = () => [...listeners.keys()].map(remove).length > 0;
  const event = Object.assign((listener: Listener<T>) => on(listener), {
    on,
    off: (listener?: Listener<T>) => (listener ? remove(listener) : removeAll()),
    size: () => listeners.size,
    dispose: () => void removeAll(),
  });
  listenersOf.set(event, listeners);
  return event;
}

/** Calls every listener in the order of adding. One that throws is logged, and the others still run. */
export function sendEvent<T>(event: CallableEvent<T> | undefined, payload: T): void {
  const listeners = event && (listenersOf.get(event) as Map<Listener<T>, unknown> | undefined);
  if (!listeners) return;
  for (const listener of [...listeners.keys()]) {
    // An earlier listener may have ended this one.
    if (listeners.has(listener)) attempt("[event] a listener failed", () => listener(payload));
  }
}
