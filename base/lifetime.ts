import { attempt } from "./attempt";
import { trackLifetime } from "./leaks";

/** Ends a subscription, a timer or whatever else the call that answered it began. */
export type Dispose = () => void;

export interface Disposable {
  dispose(): void;
}

type Releasable = Dispose | Disposable;

/** Calls a release operation, or disposes what can be disposed, such as an event. */
export function release(item: Releasable): void {
  if ("dispose" in item) item.dispose();
  else item();
}

/**
 * Owns what must be released together. Releases last first; one failing release doesn't stop the rest. What is added
 * after `dispose` is released at once, so a late answer can't leak.
 */
export class DisposableBag implements Disposable {
  readonly #items = new Set<Releasable>();
  #untrack: Dispose | undefined = trackLifetime("DisposableBag");
  #disposed = false;

  get disposed(): boolean {
    return this.#disposed;
  }

  /** Takes ownership and answers the same item, so that it can be stored in one line. */
  add<Item extends Releasable>(item: Item): Item {
    if (this.#disposed) release(item);
    else this.#items.add(item);
    return item;
  }

  /** Releases one item before the rest. */
  release(item: Releasable): void {
    if (this.#items.delete(item)) release(item);
  }

  dispose(): void {
    this.#disposed = true;
    this.#untrack?.();
    this.#untrack = undefined;
    const items = [...this.#items].toReversed();
    this.#items.clear();
    for (const item of items) attempt("[DisposableBag] release failed", () => release(item));
  }
}
