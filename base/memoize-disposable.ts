import { attempt } from "./attempt";
import { type Disposable, release } from "./lifetime";
import { WeakValueMap } from "./weak-value-map";

/**
 * Makes one value per key and answers it again while somebody holds it. The key is the first argument unless `keyOf`
 * names another. `dispose` releases every value that is still alive.
 */
export function memoizeDisposable<Args extends readonly unknown[], V extends Disposable | (() => void)>(
  make: (...args: Args) => V,
  keyOf: (...args: Args) => unknown = (...args) => args[0],
): ((...args: Args) => V) & Disposable {
  const made = new WeakValueMap<unknown, V>();
  const memoized = (...args: Args) => made.ensure(keyOf(...args), () => make(...args));
  return Object.assign(memoized, {
    dispose: () => made.clear((value) => attempt("[memoizeDisposable] release failed", () => release(value))),
  });
}
